#pragma once
#include <string>
#include <vector>
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"
#include "match3/moves/PlaneTargets.h"

class BoardHash;
class ChipModelBase;
struct UndertileObject;

// One goal of a level, and how much is still to do. CurrentAmount changes immediately, VisualAmount when the player has seen the change.
struct LevelGoal {
    LevelTaskType Type = LevelTaskType::REMOVE_ICE;
    ChipColor Color = ChipColor::NONE; // only for colour goals
    BonusType Bonus = BonusType::NONE; // only for bonus goals
    int CurrentAmount = 0, VisualAmount = 0, InitialAmount = 0;

    bool IsComplete() const { return CurrentAmount < 1; }
    bool IsVisualComplete() const { return VisualAmount < 1; }
    int GetProgressPercents() const;
    bool NeedAmountDigitInUI() const { return Type != LevelTaskType::FOX; }
    std::string GetTaskIconPath() const;
    std::string GetTaskActionText() const; // a text key
};

// All goals of a level. Board processes report what happens; each goal decides whether that counts for it.
class LevelTasksProgress {
public:
    explicit LevelTasksProgress(GameCore& core) : core(core) {}
    void Load(); // call it when the board is filled
    // Returns the goals when there is no board, for example for the popup before a level. The amounts are counted in `level`.
    static std::vector<LevelGoal> GoalsOf(const LevelStructure& level) { return MakeGoals(level, nullptr); }

    std::vector<LevelGoal> Tasks;
    bool IsComplete() const { return std::ranges::all_of(Tasks, &LevelGoal::IsComplete); }
    bool IsOneRemain() const; // every open goal needs exactly one more
    bool BirdTaskExistsAndNotComplete() const;

    bool OnChipModelDestroyed(const ChipModelBase& model); // true: the layer flies to a goal instead of breaking
    // Call it when a whole piece was removed. It reports the layers that the piece still has as destroyed, except the layer COLOR.
    void OnChipLost(const Chip& chip);
    void OnUndertileDestroyed(const UndertileObject& object);
    void OnTileHit() { ChangeAll(LevelTaskType::REMOVE_TILE, -1); }
    void OnIvyRemoved() { ChangeAll(LevelTaskType::REMOVE_IVY, -1); }
    void OnIvyCreated() { ChangeAll(LevelTaskType::REMOVE_IVY, 1); }
    void OnJamSpreaded() { ChangeAll(LevelTaskType::SPREAD_JAM, -1); }
    void OnSpiderWebCreated(); // also increases the shown amount of the goal immediately

    // Chooses an open goal with the board's random numbers, and returns the selector that finds a rocket's target for it.
    PlaneTargetSelector* GetPetardTargetSelector();
    void AddTo(BoardHash& hash) const;

private:
    static std::vector<LevelGoal> MakeGoals(const LevelStructure& level, const GameCore* core);
    void ChangeAll(LevelTaskType type, int delta);
    GameCore& core;
    std::vector<PlaneTargetSelector> selectors; // one for each goal
};

// Changes the amount of a goal: CurrentAmount when it starts, VisualAmount when it ends. An increase changes both when it starts, because a
// decrease that ended before it would stop at 0.
class CollectLevelTask_LogicProcess : public LogicProcessTimedBase {
public:
    enum class Flight { none, plain, flower, goldbar, jar };
    CollectLevelTask_LogicProcess(GameCore& core, LevelGoal& goal, int delta, Flight flight = Flight::none, Point from = {},
                                  const ChipModelBase* model = nullptr);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;
    int BusyFrames() const override { return flight == Flight::flower ? 2 * DurationFrames() : 0; }

private:
    LevelGoal& goal;
    const int delta;
    const Flight flight;
    const Point from;
    const ChipModelBase* const model;
};
