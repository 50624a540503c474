#include "town/TownScene.h"
#include "player/state/Player.h"
#include "ui/App.h"

const TownSceneInfo& TownSceneLoader::GetTownSceneInfo(int townId) {
    static const TownSceneInfo scenes[] = {{TownInfos::firstTownId, "Town"}, {TownInfos::secondTownId, "Towns/Town2"}};
    for (auto& scene : scenes)
        if (scene.townId == townId) return scene;
    throw ArgumentError(fmt::format("townId is invalid: {}", townId));
}
std::optional<int> TownSceneLoader::GetTownIdFromScene() {
    auto* town = World::FindFirst<TownManager>(true);
    return town ? std::optional(town->townId) : std::nullopt;
}
Pending<> TownSceneLoader::LoadSceneIfNotLoaded() {
    const int townId = app.player().ActiveTownId();
    if (GetTownIdFromScene() == townId) return Pending<>::Done();
    if (!load || load->IsDone()) load = Start(Load(GetTownSceneInfo(townId).path));
    return *load;
}

Task<> TownSceneLoader::Load(std::string path) { co_await Addrs::LoadScene(path); }

TownMain& TownSceneHacks::FindTownMain() {
    if (auto* town = World::FindFirst<TownMain>(true)) return *town;
    if (!World::FindFirst<TownManager>(true)) throw InvalidOperationError("No town is open");
    return Templates::Create<TownMain>();
}
