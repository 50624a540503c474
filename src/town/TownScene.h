#pragma once
#include "town/TownMain.h"

// Each town has its own scene; at most one of them is open.
struct TownSceneInfo {
    int townId = 0;
    std::string path;
};

class TownSceneLoader : public Owner {
public:
    explicit TownSceneLoader(const App& app) : app(app) {}
    static const TownSceneInfo& GetTownSceneInfo(int townId); // throws for an unknown town
    static std::optional<int> GetTownIdFromScene();           // none: no town is open

    // Loads the scene of the player's town if it isn't open yet; several callers share one load. If that fails, the player is asked to
    // try again.
    Pending<> LoadSceneIfNotLoaded();
    static Task<> Load(std::string path);

private:
    const App& app;
    std::optional<Pending<>> load;
};

// Access to the open town for code outside this folder.
namespace TownSceneHacks {
TownMain& FindTownMain(); // created by the first call; throws if no town is open
}
