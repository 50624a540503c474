#pragma once
#include "foundation/Random.h"
#include "match3/board/BoardConstants.h"
#include "match3/board/GameStatistics.h"
#include "match3/board/Grid.h"
#include "match3/board/LevelDto.h"
#include "match3/board/LevelMemory.h"
#include "match3/board/Match3ProcessManager.h"
#include "match3/mechanics/EndLevelManager.h"
#include "match3/mechanics/EventScores.h"
#include "match3/mechanics/LevelTasks.h"
#include "match3/moves/FallManager.h"
#include "match3/moves/HintManager.h"
#include "match3/moves/InputManager.h"
#include "match3/moves/MatchManager.h"
#include "match3/moves/OnGridStableManagers.h"
#include "match3/moves/TrickManager.h"
#include "match3/pieces/ChipGenerator.h"
#include "match3/pieces/Layers.h"

// To use one of these managers, include its header. They are only declared here, so that a change to a blocker doesn't recompile
// everything that uses the board.
class BornManager;
class HourglassManager;
class IvyManager;
class JamManager;
class TeleportManager;
class TileManager;
class WallManager;
class WaterManager;
struct ChargingMechanismManager;

enum class SwapReason { PLAYER, SWAP_BACK };

// The level being played. There is only one at a time; destroying this object ends it.
//
//     GameCore core(context, StartLevel(level));
//     core.StartGame();
//     core.FixedUpdate();          // once in each logic frame of 0.03 s
//     core.Update();               // once in each drawn frame: handles the player's input
class GameCore {
    // Makes this level the current one before any member below is constructed, and unregisters it after they are destroyed.
    class Registration {
    public:
        Registration(GameCore& core, uint32_t seed);
        ~Registration();
    };
    const StartLevel start;
    const uint32_t seed;
    Registration registration;

public:
    GameCore(const BoardContext& context, StartLevel start, LevelsDictionary levels = {});
    ~GameCore();
    GameCore(const GameCore&) = delete;

    static GameCore& Instance(); // for callers outside the board; the board's own code gets the level as a parameter
    static bool IsMatch3();

    void StartGame();
    void FixedUpdate();
    void Update() { InputManager.Update(); }

    // ---- in order of construction
    const BoardContext Context;
    LevelMemory Memory;
    int PiecesVersion = 0; // changes when pieces might have started or stopped blocking falls
    HashRandom Random;
    const ::LevelStructure& LevelStructure;
    const std::shared_ptr<::GameStatistics> Statistics; // outlives the level
    ::GameStatistics& GameStatistics;                   // the same object
    ::Grid Grid;
    ::ChipGeneratorManager ChipGeneratorManager;
    ::OnGridStableManagers OnGridStableManagers;
    ::BornManager& BornManager;
    ::TeleportManager& TeleportManager;
    ::WallManager& WallManager;
    ::JamManager& JamManager;
    ::IvyManager& IvyManager;
    ::TileManager& TileManager;
    ::WaterManager& WaterManager;
    ::HourglassManager& HourglassManager;
    ::ChargingMechanismManager& ChargingMechanismManager;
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

    // ---- helpers
    int Frame() const { return FrameManager.FrameCount; }
    int NextNumber() { return ++lastNumber; } // a unique number for a new piece or layer
    bool IsFilled() const { return isFilled; }
    void PlaySound(BoardSound sound) const {
        if (sound != BoardSound::none) Context.sounds->Play(sound);
    }
    void Show(const Visual& visual) const; // for changes that aren't a LogicProcess; errors are only logged
    void SendEvent(const UIEvent& event);  // sends it to the screens, and updates the statistics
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
    uint64_t Hash() const;          // hash of everything that decides how the game continues
    uint64_t BoardOnlyHash() const; // hash of only the pieces, the ground and the walls

    // ---- moves
    void OnMoveMade(Point pos1, Point pos2); // the only place where a move is counted
    void DoSwap(Cell& cell1, Cell& cell2, SwapReason reason);
    bool DoubleClick(Cell& cell); // false: the tutorial doesn't allow it now
    void DoBounceAnimation(Cell& cell1, Point target);
    void SetDoubleClickSuppressed(bool suppressed) { doubleClickSuppressedByTutor = suppressed; }
    void AddBoostersOnField(const std::vector<BoosterId>& boosters);
    void OnCloseStartTaskUI(); // called when the strip with the goals has closed

    // ---- the end
    void OnPreDefeat(DefeatReason reason);
    void OnPreDefeatCanceled();
    // Only the first call ends the game; later ones are ignored and return false.
    bool GameFinishedPlayerWin();
    bool GameFinishedPlayerLose();
    bool GameFinishedPlayerExited();
    void OnExitClicked(std::function<void()> onContinue);
    bool PledgeLifeOnLevelStart() const;
    bool tookNoLife = false; // no life was taken at the start, for instance during unlimited lives; so none is given back
    int GetAttemptsCount() const;
    std::vector<BoardLiveEvent> ActiveEvents(DateTime now) const; // none in a designer's test game
    void OnTutorialFinished() { Context.reports->OfferMoment("startGame"); }
    const StartLevel& Started() const { return start; }
    bool IsNoMovesDefeat() const { return hasNoMoves; } // a reshuffle found no possible move

    // ---- for level designers: browses the level server's list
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
    // The state of the strip "level complete", which is shown before the final fireworks.
    enum class Strip { none, open, closed } strip = Strip::none;
};
