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

    // Of the player's town. However many wait for it, it is loaded once; the player is asked until it is there.
    Pending<> LoadSceneIfNotLoaded();
    static Task<> Load(std::string path);

private:
    const App& app;
    std::optional<Pending<>> load;
};

// For those who stand outside of the open town.
namespace TownSceneHacks {
TownMain& FindTownMain();                                           // made when it is first asked for; throws when no town is open
}
