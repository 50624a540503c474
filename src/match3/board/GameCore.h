#pragma once
#include "foundation/Random.h"
#include "match3/board/ChipGenerator.h"
#include "match3/board/GameStatistics.h"
#include "match3/board/Grid.h"
#include "match3/board/LevelDto.h"
#include "match3/board/LevelMemory.h"
#include "match3/board/Match3ProcessManager.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/EndLevelManager.h"
#include "match3/mechanics/EventScores.h"
#include "match3/mechanics/Hourglasses.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/LevelTasks.h"
#include "match3/mechanics/TileManager.h"
#include "match3/mechanics/Walls.h"
#include "match3/mechanics/WaterManager.h"
#include "match3/moves/FallManager.h"
#include "match3/moves/HintManager.h"
#include "match3/moves/InputManager.h"
#include "match3/moves/MatchManager.h"
#include "match3/moves/OnGridStableManagers.h"
#include "match3/moves/TrickManager.h"

enum class SwapReason { PLAYER, SWAP_BACK };

// The level being played. There is one at a time; it ends with this object.
//
//     GameCore core(world, StartLevel(level));
//     core.StartGame();
//     core.FixedUpdate();          // a logic frame of 0.03 s
//     core.Update();               // a drawn frame: input
class GameCore {
    // Makes this level the current one before anything below is built, and forgets it last.
    class Registration {
    public:
        Registration(GameCore& core, uint32_t seed);
        ~Registration();
    };
    const StartLevel start;
    const uint32_t seed;
    Registration registration;

public:
    GameCore(const BoardWorld& world, StartLevel start, LevelsDictionary levels = {});
    ~GameCore();
    GameCore(const GameCore&) = delete;

    static GameCore& Instance();                    // for callers outside the board; inside, a level is handed on
    static bool IsMatch3();

    void StartGame();
    void FixedUpdate();
    void Update() { InputManager.Update(); }

    // ---- in the order in which they are built
    const BoardWorld World;
    LevelMemory Memory;
    int PiecesVersion = 0;                          // changes when pieces may have begun or ceased to block falls
    HashRandom Random;
    const ::LevelStructure& LevelStructure;
    const std::shared_ptr<::GameStatistics> Statistics;     // outlives the level
    ::GameStatistics& GameStatistics;
    ::Grid Grid;
    ::ChipGeneratorManager ChipGeneratorManager;
    ::OnGridStableManagers OnGridStableManagers;
    ::BornManager BornManager;
    ::TeleportManager TeleportManager;
    ::WallManager WallManager;
    ::JamManager JamManager;
    ::IvyManager IvyManager;
    ::TileManager TileManager;
    ::WaterManager WaterManager;
    ::HourglassManager HourglassManager;
    ::ChargingMechanismManager ChargingMechanismManager;
    ::FrameManager FrameManager;
    Match3ProcessManager ProcessManager;
    ::FallManager FallManager;
    ::InputManager InputManager;
    ::MatchManager MatchManager;
    ::HintManager HintManager;
    ::TrickManager TrickManager;
    ::EndLevelManager EndLevelManager;
    ::TurnsManager TurnsManager;
    ::LevelTasksProgress LevelTasksProgress;
    ::TOM2Manager TOM2Manager;

    // ---- the board's own tools
    int Frame() const { return FrameManager.FrameCount; }
    int NextNumber() { return ++lastNumber; }               // of pieces and layers
    bool IsFilled() const { return isFilled; }
    void PlaySound(BoardSound sound) const {
        if (sound != BoardSound::none) World.sounds->Play(sound);
    }
    void Show(const Visual& visual) const;                  // what no process shows; nobody may draw, or fail at it
    void Tell(const UIEvent& event);                        // the screens, and the statistics on the way
    template<class Process, class... Args> Process& Make(Args&&... args) {
        return Memory.Make<Process>(*this, std::forward<Args>(args)...);
    }
    template<class Process, class... Args> Process& Start(Args&&... args) {
        Process& process = Make<Process>(std::forward<Args>(args)...);
        ProcessManager.StartLogicProcess(process);
        return process;
    }
    template<class Process, class... Args> Process& StartAfter(float seconds, Args&&... args) {
        Process& process = Make<Process>(std::forward<Args>(args)...);
        ProcessManager.StartLogicProcessWithDelay(process, seconds);
        return process;
    }
    uint64_t Hash() const;                                  // of all that decides how the game would go on
    uint64_t BoardOnlyHash() const;                         // of what stands and lies on the board

    // ---- moves
    void OnMoveMade(Point pos1, Point pos2);                // the only place where a move is counted
    void DoSwap(Cell& cell1, Cell& cell2, SwapReason reason);
    bool DoubleClick(Cell& cell);                           // false: a lesson wants none now
    void DoBounceAnimation(Cell& cell1, Point target);
    void SetDoubleClickSuppressed(bool suppressed) { doubleClickSuppressedByTutor = suppressed; }
    void AddBoostersOnField(const std::vector<BoosterId>& boosters);
    void OnCloseStartTaskUI();                              // the strip with the goals has gone

    // ---- the end
    void OnPreDefeat(DefeatReason reason);
    void OnPreDefeatCanceled();
    // The first end holds. A later one is ignored and answers false.
    bool GameFinishedPlayerWin();
    bool GameFinishedPlayerLose();
    bool GameFinishedPlayerExited();
    void OnExitClicked(std::function<void()> onContinue);
    bool PledgeLifeOnLevelStart() const;
    int GetAttemptsCount() const;
    std::vector<BoardLiveEvent> ActiveEvents(DateTime now) const;       // none for a designer's test play
    void OnTutorialFinished() { World.reports->OfferMoment("startGame"); }
    const StartLevel& Started() const { return start; }
    bool IsNoMovesDefeat() const { return hasNoMoves; }     // a reshuffle found nothing

    // ---- for level designers: through the level server's list
    void PlayNextLevel();
    void PlayPreviousLevel();

private:
    void AddBoardTo(BoardHash& hash) const;
    bool Finish(Match3GameResult result);
    void StopListening();
    void GoToLevel(const std::vector<LevelDto>& versions);

    const LevelsDictionary levelsDictionary;
    ListenerId statisticsListener, scorersListener;
    int lastNumber = 0;
    bool isFilled = false, doubleClickSuppressedByTutor = false, hasNoMoves = false;
    enum class Strip { none, open, closed } strip = Strip::none;       // "level complete", before the last fireworks
};
