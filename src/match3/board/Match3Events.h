#pragma once
#include "engine/Listeners.h"
#include "foundation/UIEvent.h"
#include "match3/board/HitReason.h"

struct LevelGoal;
class LevelTasksProgress;

// A move: the positions of the two pieces that are swapped, in any order. For a double tap they are the same.
struct Move {
    Point Pos1, Pos2;
    bool IsVertical() const { return Pos1.Y != Pos2.Y; }
    bool IsDoubleClick() const { return Pos1 == Pos2; }
    friend bool operator==(const Move& a, const Move& b) {
        return (a.Pos1 == b.Pos1 && a.Pos2 == b.Pos2) || (a.Pos1 == b.Pos2 && a.Pos2 == b.Pos1);
    }
};

// An event of the board for its observers: the statistics, the scoring of live events, the tutorial.
struct Match3Event {
    // clang-format off
    enum Kind {
        OnStart, OnMoveMade, OnGridStable, OnHintShown, OnPredefeat, OnDefeat, OnWin, WinStored, OnExit, TutorSwitchWaitingForStable,
        TutorSwitchInstantly, TutorSingleClick, TutorDoubleClick, TutorSwapBack, TrickClicked, TrickUsed, BonusCreated, ChipModelDestroyed,
        SimpleColorChipModelDestroy
    } kind;
    // clang-format on
    const ChipModelBase* ChipModel = nullptr;     // only for the last three kinds
    const HitReason* hitReason = nullptr;         // only for the last kind
    struct Move Move{};                           // only for OnMoveMade
    int Frame = 0;                                // only for OnMoveMade: the logic frame of the move
    DefeatReason Reason = DefeatReason::NO_TURNS; // only for OnPredefeat
};

// The event bus outlives the levels. Each event is sent to all handlers immediately, in the order in which they were added. If
// a handler throws, the error is logged and the next handler is still called.
namespace Match3EventManager {
inline Listeners<const Match3Event&> OnEventAction;
inline void OnEvent(const Match3Event& event) { OnEventAction.InvokeAll("Match3EventManager", event); }
}

// The player's decisions in the level's popups, and changes that the HUD shows. The board sends them through BoardScreens::SendEvent, the
// popups through UIEventManager.
struct ExitFromMatch3ConfirmedEvent : UIEvent {};
struct PredefeatCanceledEvent : UIEvent {
    const LevelTasksProgress* progress = nullptr;
};
struct QuitLevelEvent : UIEvent {
    const LevelTasksProgress* progress = nullptr;
};
struct RetryCanceledEvent : UIEvent {};
struct TurnCountChangedEvent : UIEvent {};
struct LevelProgressVisualAmountChangedEvent : UIEvent {
    explicit LevelProgressVisualAmountChangedEvent(const LevelGoal* task) : Task(task) {}
    const LevelGoal* Task;
};
