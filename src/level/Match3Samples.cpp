#include "level/Match3Samples.h"
#include "commands/core/CommandContext.h"
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Adm.h"
#include "commands/families/EventLifecycle.h"
#include "foundation/EvtType.h"
#include "foundation/time/ServerTime.h"
#include "level/LevelPopup.h"
#include "level/LevelQuestions.h"
#include "level/Match3MainUI.h"
#include "level/WinScreen.h"
#include "level/view/BoardView.h"
#include "match3/levelfiles/LevelText.h"
#include "ui/App.h"
#include "ui/services/Ads.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"

static GameCore& BeginLevel(SceneObject& copy, std::shared_ptr<const LevelStructure> structure, BoardViews* views = nullptr) {
    auto& level = copy.Add<SampleLevel>();
    return level.core.emplace(BoardContext{.player = &level, .views = views},
                              StartLevel(std::move(structure), 0, Match3GameReason::Common, {}, 3));
}

// Shows a board with nearly every kind of piece. It plays by itself, always with the move that a hint would suggest.
static void FillBoard(SceneObject& copy, App&) {
    static constexpr const char* text = R"(moves 30
colours R G B Y O E P
goal COLOR R 40

board
O+ICE2 B+ICE1 P B P E P SPIDERWEB_METAL_1_TYPE2 SPIDERWEB_SIMPLE_TYPE
Y+ICE2 LINE_H G FOXMOVE:O B R Y PLANE O
G O P G+BLOCK1 LIGHTNING E+BLOCK2 G BIRDMOVE:Y B
O+GLASS5 B+GLASS3 G O G R Y P+LOCK3 E+LOCK2
R+BOX4:R Y+BOX2:B O G B G R FLOWER3 FLOWER5
STONE5 STONE3 G B O B O COGWHEEL3 BLACK2
GRANITE2 GRANITE1 Y G BOMB E G JAR:R SURPRIZE:B
GROUND3 GROUND4 GROUND2 B P G GROUND_WITH_GOLD3 GROUND4 GROUND5
GROUND5 GROUND5 GROUND5 GROUND_WITH_GOLD4 GROUND_WITH_GOLD5 GROUND_WITH_GOLD4 GROUND5 GROUND5 GROUND5

turf
.........
.........
.........
..12221..
..23332..
..12221..
.........
.........
.........
)";
    auto& view = copy.Need<BoardView>();
    GameCore& core = BeginLevel(copy, std::make_shared<LevelStructure>(LevelText::Parse(text, "sample").record), &view);
    view.Open(core);
    core.StartGame();
    view.InvokeRepeating(0.03f, 0.03f, [&core] {
        core.FixedUpdate();
        if (core.InputManager.IsInputAllowed() && core.ProcessManager.FieldIsStable())
            if (auto moves = core.HintManager.GetAllPossibleMoves(false); !moves.empty()) {
                const Move move = core.HintManager.GetBestMoveForHint(moves);
                if (move.IsDoubleClick()) core.InputManager.OnDoubleClick(move.Pos1);
                else core.InputManager.OnSwap(move.Pos1, move.Pos2, Point::NaN());
            }
    });
}

// Fills the cards beside the board with the goals and moves of a level.
static void FillMainUi(SceneObject& copy, App& app) {
    auto& screen = copy.Need<Match3MainUI>();
    screen.SetApp(app);
    screen.Initialize(BeginLevel(copy, app.levels->GetLevelStructure(12)));
}
static void FillExitQuestion(SceneObject& copy, App& app) {
    auto& question = copy.Need<ExitLevel>();
    question.SetApp(app);
    question.Initialize(BeginLevel(copy, app.levels->GetLevelStructure(12)), {});
}

// A good win, with every possible reward. It also scores in the running live events.
static void FillWin(SceneObject& copy, App& app) {
    const std::vector<Reward> rewards{ItemReward(ItemId::decorCoupon, 62), ItemReward::Coins(140), ItemReward(ItemId::material1, 1),
                                      ItemReward(ItemId::material2, 1), ItemReward(ItemId::material3, 1)};
    app.commands->ExecuteOrFail(AdmItemsCommand{[&](Player& player) {
        for (auto& reward : rewards) player.items.AddAmount(reward.itemId, reward.amount);
    }});
    GameStatistics statistics{StartLevel(app.levels->GetLevelStructure(12))};
    for (auto* event : app.game->events.GetActive(app.player(), ServerTime::GetUtcNow()))
        statistics.eventScores.Set(event->id, event->tpe == EvtType::firstTry ? 1 : 49);
    auto& screen = copy.Need<WinScreen>();
    // Shorter times than in the game: `./run shot` takes its picture after one second, when everything must be visible.
    screen.m3FieldDisappearDuration = 0;
    screen.delayBeforeContinueAppear = 0.5f;
    screen.Init(app, statistics, rewards, {.onMatch3Hidden = [] {}, .onContinueClicked = [] {}, .onClose = [] {}});
    // In the game, the camera puts the background behind the screen. There is no camera here, so the sorting order must do it.
    World::FindFirst<Match3Background>()->canvas->sortingOrder = copy.Need<Canvas>().sortingOrder - 1;
}

// Allows video ads at any time, for pictures such as `./run shot WinScreen+films`.
static void OfferFilms(App& app) {
    struct Open : AbTestModule {
        bool IsShowIgAds() const override { return true; }
    };
    struct Always : Ads {
        bool CanUseRewardedAd() const override { return true; }
        bool IsRewardedVideoPreloaded() override { return true; }
    };
    app.Register<AbTestModule>(std::make_shared<Open>());
    app.Register<Ads>(std::make_shared<Always>());
}

// Begins an event whose chests are shown in the popups of levels, for pictures such as `./run shot RetryMatch3Popup+chests`.
static void BeginChestEvent(App& app) {
    const DateTime now = ServerTime::GetUtcNow(), end = now + TimeSpan::FromDays(1);
    auto& events = app.game->events.loaded;
    if (!events) events.emplace();
    events->push_back({.id = -1, .tpe = EvtType::chest, .name = "chests", .start = now, .pass = end, .end = end});
    app.commandsOld->Execute(ActivateBundleEventCommand{events->back()});
}

Samples Match3Samples() {
    return {
        {"+chests", [](SceneObject&, App& app) { BeginChestEvent(app); }},
        {"+films", [](SceneObject&, App& app) { OfferFilms(app); }},
        {"Prefabs/Match3Elements/Board", FillBoard},
        {"RetryMatch3Popup",
         [](SceneObject& copy, App& app) { copy.Need<RetryMatch3Popup>().Init(app, 1, app.levels->GetLevelStructure(12)); }},
        {"Prefabs/UI/Match3MainUI", FillMainUi},
        {"PreDefeatPopup",
         [](SceneObject& copy, App& app) { copy.Need<PreDefeatPopup>().Init(app, BeginLevel(copy, app.levels->GetLevelStructure(12))); }},
        {"PreDefeatFilmPopup",
         [](SceneObject& copy, App& app) {
             OfferFilms(app);
             copy.Need<PreDefeatPopup>().Init(app, BeginLevel(copy, app.levels->GetLevelStructure(12)));
         }},
        {"Prefabs/UI/PREF_UI_ExitLevel", FillExitQuestion},
        {"WinScreen", FillWin},
    };
}
