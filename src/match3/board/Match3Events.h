#pragma once
#include "engine/Listeners.h"
#include "foundation/UIEvent.h"
#include "match3/board/HitReason.h"

struct LevelGoal;
class LevelTasksProgress;

// A move: the piece at Pos1 and its partner; both are one for a double tap. The order doesn't matter.
struct Move {
    Point Pos1, Pos2;
    bool IsVertical() const { return Pos1.Y != Pos2.Y; }
    bool IsDoubleClick() const { return Pos1 == Pos2; }
    friend bool operator==(const Move& a, const Move& b) {
        return (a.Pos1 == b.Pos1 && a.Pos2 == b.Pos2) || (a.Pos1 == b.Pos2 && a.Pos2 == b.Pos1);
    }
};

// What the board tells its observers: the statistics, the scoring of live events, the tutor.
struct Match3Event {
    // clang-format off
    enum Kind {
        OnStart, OnMoveMade, OnGridStable, OnHintShown, OnPredefeat, OnDefeat, OnWin, WinStored, OnExit, TutorSwitchWaitingForStable,
        TutorSwitchInstantly, TutorSingleClick, TutorDoubleClick, TutorSwapBack, TrickClicked, TrickUsed, BonusCreated, ChipModelDestroyed,
        SimpleColorChipModelDestroy
    } kind;
    // clang-format on
    const ChipModelBase* ChipModel = nullptr;       // of the last three
    const HitReason* hitReason = nullptr;           // of the last one
    struct Move Move{};                             // of OnMoveMade, with its logic frame
    int Frame = 0;
    DefeatReason Reason = DefeatReason::NO_TURNS;   // of OnPredefeat
};

// The bus outlives the levels. All handlers hear all events, at once and in the order in which they were added; one that
// throws is logged, and the next one still hears.
namespace Match3EventManager {
inline Listeners<const Match3Event&> OnEventAction;
inline void OnEvent(const Match3Event& event) { OnEventAction.InvokeAll("Match3EventManager", event); }
}

// The player's decisions in the level's popups, and what the HUD shows. They travel through BoardScreens::Tell.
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
