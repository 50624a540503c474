#include "match3/board/GameCore.h"
#include "foundation/Log.h"
#include "foundation/time/ServerTime.h"
#include "match3/board/BoardBuilder.h"
#include "match3/board/BoardHash.h"
#include "match3/mechanics/Birds.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/Hourglasses.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/SpiderWebs.h"
#include "match3/mechanics/TileManager.h"
#include "match3/mechanics/Walls.h"
#include "match3/mechanics/WaterManager.h"
#include "match3/moves/HitCell.h"
#include "match3/moves/MergeBonuses.h"
#include "match3/moves/StartBoosters.h"
#include "match3/moves/Swap.h"

static const Log logger = Log::create<GameCore>();
static GameCore* instance = nullptr;

GameCore& GameCore::Instance() {
    if (!instance) throw InvalidOperationError("Using Match3Core instance not from Match3 State");
    return *instance;
}
bool GameCore::IsMatch3() { return instance != nullptr; }

GameCore::Registration::Registration(GameCore& core, uint32_t seed) {
    const ::LevelStructure& level = *core.start.level;
    std::string line = fmt::format("Match3 start eventId:{}, num:{}, ver:{}, seed:", level.GroupId, level.LevelId, level.Version);
    line += seed == core.start.seed ? std::to_string(seed) : fmt::format("{}=>{}", core.start.seed, seed);
    logger.info(line);
    if (instance) throw InvalidOperationError("Match3 core double creation");
    instance = &core;
}
GameCore::Registration::~Registration() { instance = nullptr; }

static uint32_t SeedFor(const StartLevel& start) {
    if (start.seed != 0) return start.seed;
    const auto ticks = static_cast<uint64_t>(ServerTime::GetUtcNow().Ticks());
    return static_cast<uint32_t>(ticks) ^ static_cast<uint32_t>(ticks >> 32);
}

GameCore::GameCore(const BoardContext& context, StartLevel startLevel, LevelsDictionary levels)
    : start(std::move(startLevel)),
      seed(SeedFor(start)),
      registration(*this, seed),
      Context(context.WithDefaults()),
      Random(seed),
      LevelStructure(*start.level),
      Statistics(std::make_shared<::GameStatistics>(start)),
      GameStatistics(*Statistics),
      Grid(*this, LevelStructure),
      ChipGeneratorManager(*this, LevelStructure),
      OnGridStableManagers(*this, LevelStructure),
      BornManager(Memory.Make<::BornManager>(LevelStructure)),
      TeleportManager(Memory.Make<::TeleportManager>(LevelStructure)),
      WallManager(Memory.Make<::WallManager>(LevelStructure)),
      JamManager(Memory.Make<::JamManager>(LevelStructure)),
      IvyManager(Memory.Make<::IvyManager>(*this, Grid.Width, Grid.Height)),
      TileManager(Memory.Make<::TileManager>(LevelStructure)),
      WaterManager(Memory.Make<::WaterManager>(LevelStructure)),
      HourglassManager(Memory.Make<::HourglassManager>(*this, LevelStructure)),
      ChargingMechanismManager(Memory.Make<::ChargingMechanismManager>(LevelStructure)),
      ProcessManager(*this),
      FallManager(*this, LevelStructure.DiagonalFalling),
      InputManager(*this),
      MatchManager(*this),
      HintManager(*this),
      TrickManager(*this),
      EndLevelManager(*this),
      TurnsManager(*this, LevelStructure.MovesCount),
      LevelTasksProgress(*this),
      TOM2Manager(*this, ServerTime::GetUtcNow()),
      levelsDictionary(std::move(levels)) {
    BoardBuilder::InitializeChips(*this);
    isFilled = true;
    for (int x = 0; x < Grid.Width; ++x)
        for (int y = 0; y < Grid.Height; ++y)
            if (LevelStructure.GetTunerIvy(x, y) > 0) IvyManager.CreateTuner({x, y});
    LevelTasksProgress.Load();
    OnGridStableManagers.SimpleSpiderWebManager.OnLevelLoaded();
    OnGridStableManagers.FoxRoadManager.OnLevelLoaded();
    BoardBuilder::InitReshuffleAndSingleMoveCreate(*this);
    // The statistics receive each event first, because the scorers read them.
    statisticsListener = Match3EventManager::OnEventAction.Add([this](const Match3Event& event) { GameStatistics.OnEvent(event); });
    scorersListener = Match3EventManager::OnEventAction.Add([this](const Match3Event& event) { TOM2Manager.OnEvent(event); });
    try {
        Context.screens->Open(*this);
    } catch (...) { // the destructor won't run, so remove the listeners here
        StopListening();
        throw;
    }
}
void GameCore::StopListening() {
    Match3EventManager::OnEventAction.Remove(scorersListener);
    Match3EventManager::OnEventAction.Remove(statisticsListener);
}

GameCore::~GameCore() {
    Context.screens->Close();
    GameStatistics.turnsContinued = TurnsManager.paidContinuations;
    StopListening();
    Context.screens->SetTimeScale(1); // because the player can leave during the final fireworks, which run faster
}

void GameCore::StartGame() {
    Context.screens->ShowStrip();
    FrameManager.OnStartGame();
    for (BoosterId booster : start.boosters.Boosters) Context.reports->BoosterSpent(booster);
    Match3EventManager::OnEvent({.kind = Match3Event::OnStart});
}

void GameCore::FixedUpdate() {
    // If the "level complete" strip is still open when the last process has ended, the board and its clock pause until the strip
    // closes. So it doesn't matter for the final fireworks how long the strip is visible: they begin in the same logic frame.
    if (strip != Strip::none && !ProcessManager.ProcessExists()) {
        if (strip == Strip::open) return;
        strip = Strip::none;
        EndLevelManager.Run();
    }
    FrameManager.Tick();
    ProcessManager.UpdateLogic();
    HourglassManager.CheckExits();
    OnGridStableManagers.FoxRoadManager.CheckFoxOnTarget();
    MatchManager.HandleSwapMatches(); // first, because a piece could fall out of them
    FallManager.Update();
    MatchManager.Update();
    OnGridStableManagers.Update();
}

void GameCore::Show(const Visual& visual) const {
    if (!Context.views) return;
    try {
        Context.views->Show(visual);
    } catch (...) {
        EngineLog::Error("BoardViews", std::current_exception());
    }
}
void GameCore::SendEvent(const UIEvent& event) {
    if (dynamic_cast<const TurnCountChangedEvent*>(&event)) GameStatistics.turnsLeft = TurnsManager.turns;
    Context.screens->SendEvent(event);
}

// ---- moves

void GameCore::OnMoveMade(Point pos1, Point pos2) {
    TurnsManager.OnMoveMade();
    OnGridStableManagers.OnMoveMade();
    HintManager.HideHint();
    Match3EventManager::OnEvent({.kind = Match3Event::OnMoveMade, .Move = {pos1, pos2}, .Frame = Frame()});
    IvyManager.OnMoveMade(pos1, pos2);
}
void GameCore::DoSwap(Cell& cell1, Cell& cell2, SwapReason reason) {
    EngineLog::Write(LogLevel::info, "",
                     "Swap: pos1: " + cell1.Pos.ToString() + " pos2: " + cell2.Pos.ToString() + " " + std::to_string(Frame()));
    if (cell1.Chip && cell2.Chip && cell1.Chip->IsBonus() && cell2.Chip->IsBonus()) Start<MergeBonuses_LogicProcess>(cell1, cell2);
    else Start<SwapChip_LogicProcess>(cell1, cell2, reason);
}
bool GameCore::DoubleClick(Cell& cell) {
    if (doubleClickSuppressedByTutor) return false;
    EngineLog::Write(LogLevel::info, "", "DoubleClick: pos1: " + cell.Pos.ToString() + " " + std::to_string(Frame()));
    OnMoveMade(cell.Pos, cell.Pos);
    Start<HitCell_LogicProcess>(cell, HitReasons::FromJam(*this, HitReasonType::DoubleClick, cell.Pos));
    return true;
}
void GameCore::DoBounceAnimation(Cell& cell1, Point target) { Start<BounceChip_LogicProcess>(cell1, target); }

void GameCore::AddBoostersOnField(const std::vector<BoosterId>& boosters) {
    SelectedBoosters selected;
    for (BoosterId booster : boosters) selected.SelectBooster(booster);
    Start<AddBoostersOnField_LogicProcess>(selected.Boosters);
}
void GameCore::OnCloseStartTaskUI() {
    if (start.boosters.AnyBoosterSelected()) Start<AddBoostersOnField_LogicProcess>(start.boosters.Boosters);
    if (start.reason == Match3GameReason::Common) Context.screens->StartTutorial(LevelStructure.LevelId);
}

// ---- hashes

void GameCore::AddBoardTo(BoardHash& hash) const {
    for (const Cell* cell : Grid.GetAllExistingCells()) cell->AddTo(hash);
    TileManager.AddTo(hash);
    WallManager.AddTo(hash);
    IvyManager.AddTo(hash);
    hash.Add(JamManager.GetJamAmountForLevelTask());
    for (int x = 0; x < Grid.Width; ++x)
        for (int y = 0; y < Grid.Height; ++y) hash.Add(JamManager.JamExists({x, y}));
}
uint64_t GameCore::BoardOnlyHash() const {
    BoardHash hash;
    AddBoardTo(hash);
    return hash.Value();
}
uint64_t GameCore::Hash() const {
    BoardHash hash;
    hash.Add(Frame());
    hash.Add(Random.State());
    AddBoardTo(hash);
    LevelTasksProgress.AddTo(hash);
    hash.Add(TurnsManager.turns);
    hash.Add(TurnsManager.movesMade);
    hash.Add(GameStatistics.gameResultState);
    ProcessManager.AddTo(hash);
    ChipGeneratorManager.AddTo(hash);
    FallManager.AddTo(hash);
    MatchManager.AddTo(hash);
    InputManager.AddTo(hash);
    HourglassManager.AddTo(hash);
    auto& stable = OnGridStableManagers;
    hash.Add(stable.IsWaitingForStable);
    stable.SimpleSpiderWebManager.AddTo(hash);
    stable.MetalSpiderWebManager.AddTo(hash);
    stable.FoxRoadManager.AddTo(hash);
    stable.BirdManager.AddTo(hash);
    return hash.Value();
}

// ---- browsing the level server's list

void GameCore::PlayNextLevel() {
    if (levelsDictionary.empty()) return;
    auto next = levelsDictionary.upper_bound(LevelStructure.LevelId);
    GoToLevel((next == levelsDictionary.end() ? levelsDictionary.begin() : next)->second);
}
void GameCore::PlayPreviousLevel() {
    if (levelsDictionary.empty()) return;
    auto there = levelsDictionary.lower_bound(LevelStructure.LevelId);
    GoToLevel(std::prev(there == levelsDictionary.begin() ? levelsDictionary.end() : there)->second);
}
void GameCore::GoToLevel(const std::vector<LevelDto>& versions) {
    const LevelDto* newest = nullptr;
    for (auto& version : versions)
        if (!newest || version.version >= newest->version) newest = &version;
    if (newest) Context.commands->PlayLevel(*newest);
}
