#include "app/Game.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "engine/Clock.h"
#include "engine/draw/Image.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"
#include "rooms/RoomDecorScene.h"
#include "town/TownScene.h"
#include "ui/adm/AdmServices.h"
#include "ui/helpers/RequiredContent.h"
#include "ui/screens/CurtainUI.h"
#include "ui/screens/PlacePicture.h"

// Changes from one big screen to the next: covers the old one, loads the new one, uncovers it.

static const Log logger = Log::create("Loader");

// Makes the following screens show the surroundings of the building from which the level is played. Without a `buildingId`, they
// show the surroundings of the town's newest building.
static void GoToPlaceOf(const Player& player, std::optional<int> buildingId = {}) {
    const PlayerBuilding* newest = player.buildings.GetMaxAvailable(player.ActiveTownId());
    PlacePicture::GoTo(buildingId.value_or(newest ? newest->id : player.towns.ActiveTown().Info().firstBuildingId), player.buildings);
}

// If the curtain can't be created, the screens change without it, so that the player still reaches the next screen.
static Task<> CloseCurtain(Game& game, std::optional<int> withHintsForLevel) {
    TryToOpen([&] { UiManager::GetOrCreateUi<CurtainUI>(game.app).Initialize(withHintsForLevel); });
    co_await Seconds(Constants::LoadWithCurtainFadeInDuration);
    game.CloseStartScreens();
}
static Task<> OpenCurtain() {
    CurtainUI* curtain = UiManager::GetUI<CurtainUI>();
    if (!curtain) co_return;
    curtain->FadeOut();
    co_await Seconds(Constants::LoadWithCurtanFadeOutDuration);
    curtain->CloseUI();
}

Task<> ToMatch3LoaderState::Load() {
    const bool isTest = start.reason == Match3GameReason::LevelEditor; // a designer's test play needs no curtain
    if (!isTest) GoToPlaceOf(game.playerProxy.Get(), start.buildingId);
    if (!isTest) co_await CloseCurtain(game, start.level->LevelId);
    const bool hasScene = co_await Addrs::LoadSceneUnlessBroken(Constants::Match3SceneName);
    std::unique_ptr<GameCore> core;
    try {
        if (hasScene) core = game.MakeLevel(start);
    } catch (const std::exception& error) { // nothing is spent yet, so the player returns to the map
        game.screens.Freeze();
        logger.error(fmt::format("The level {} can't be loaded: {}", AppLevels::TextFile(start.level->LevelId), error.what()));
        if (isTest) game.app.Get<AdmLevelEditor>().OnNotPlayed(error.what());
    }
    if (!core) {
        isTest ? game.OpenLevelEditor() : game.GoToTown(nullptr);
        co_return;
    }
    if (isTest) {
        game.fsm.Go<Match3State>(game, std::move(core));
        co_return;
    }
    // Opens the curtain once frames follow each other smoothly, but after five seconds at the latest.
    const double now = Clock::RealTime();
    co_await Seconds(1);
    co_await Until([now] { return Clock::SmoothFrameTime() < 0.1f || Clock::RealTime() > now + 5; });
    co_await OpenCurtain();
    game.fsm.Go<Match3State>(game, std::move(core));
}

ToTownLoaderState::ToTownLoaderState(Game& game, TownOpenConfig newConfig, Transition transition)
    : BaseState(game),
      config(std::move(newConfig)),
      town(TownSceneLoader::GetTownSceneInfo(config.townId.value_or(game.playerProxy.Get().ActiveTownId()))),
      transition(transition) {
    Start(Load());
}
Task<> ToTownLoaderState::Load() {
    if (transition == Transition::train) GoToPlaceOf(game.playerProxy.Get());
    if (transition == Transition::curtain) co_await CloseCurtain(game, std::nullopt);
    else game.ShowLoadingScreen(true);
    co_await game.townScenes.Load(town.path);
    co_await TownSceneHacks::FindTownMain().InitAndShow(game.app, config);
    if (transition == Transition::curtain) co_await OpenCurtain();
    else AppLoadingScreen::Close();
    game.fsm.Go<TownState>(game);
}

ToRoomDecorState::ToRoomDecorState(Game& game, std::string newAddress) : BaseState(game), sceneAddress(std::move(newAddress)) {
    if (sceneAddress.empty()) throw ArgumentError("sceneAddress is null");
    Start(Load());
}
// Returns false and logs the reason if a part of the room is missing. The room hasn't started then, and nothing is spent.
static bool OpenRoom(Game& game, const std::string& address) {
    try {
        auto* room = World::FindFirst<RoomDecorScene>(true);
        if (!room) throw InvalidOperationError("HouseDecorScene not found");
        room->Init(game.app);
        return true;
    } catch (const std::exception& error) {
        logger.error(fmt::format("scenes/{}.json: {}", address, error.what()));
        return false;
    }
}
Task<> ToRoomDecorState::Load() {
    GoToPlaceOf(game.playerProxy.Get());
    co_await CloseCurtain(game, std::nullopt);
    if (!co_await Addrs::LoadSceneUnlessBroken(sceneAddress) || !OpenRoom(game, sceneAddress)) {
        game.GoToTown(nullptr);
        co_return;
    }
    // A room's pictures are loaded when it is drawn. In a browser, that takes some frames. A picture that can't be loaded, such as a
    // damaged file without a connection, is left out until it can.
    const Ref<SceneObject> room = World::FindFirst<RoomDecorScene>()->object;
    const double latest = Clock::RealTime() + 10;
    co_await Until([=] { return AreSpritesLoaded(*room) || Clock::RealTime() > latest; });
    co_await OpenCurtain();
    game.fsm.Go<RoomDecorGameState>(game);
}
