#pragma once
#include "town/TownMain.h"

// Each town has a scene of its own; one of them is open at most.
struct TownSceneInfo {
    int townId = 0;
    std::string path;
};

class TownSceneLoader : public Owner {
public:
    explicit TownSceneLoader(const App& app) : app(app) {}
    static const TownSceneInfo& GetTownSceneInfo(int townId);       // throws for an unknown town
    static std::optional<int> GetTownIdFromScene();                 // none: no town is open

    // Loads the scene of the player's town: once, however many wait for it. If it can't be loaded the player is asked to try again.
    Pending<> LoadSceneIfNotLoaded();
    static Task<> Load(std::string path);

private:
    const App& app;
    std::optional<Pending<>> load;
};

// The open town, for code that doesn't belong to it.
namespace TownSceneHacks {
TownMain& FindTownMain();                                           // made when it is first asked for; throws when no town is open
}
