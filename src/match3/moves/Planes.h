#pragma once
#include "match3/board/GameCore.h"

enum class PlaneActivateReason { Common, PlaneFeatPlane, PlaneFeatLightning };

// The bonus and the jam that a rocket ("plane" in the code) carries to its target.
struct PlaneLuggage {
    BonusType Bonus = BonusType::NONE;
    bool Jam = false;
};

class FindTargetAndCreatePlane_LogicProcess : public ImmidiateProcessBase {
public:
    FindTargetAndCreatePlane_LogicProcess(GameCore& core, Point pos, PlaneLuggage luggage, PlaneActivateReason why, bool uberPlane,
                                          bool leaveOutEmptyJars = false)
        : ImmidiateProcessBase(core),
          pos(pos),
          luggage(luggage),
          why(why),
          uberPlane(uberPlane),
          leaveOutEmptyJars(leaveOutEmptyJars) {}
    void DoOnEnter() override;

private:
    const Point pos;
    PlaneLuggage luggage;
    const PlaneActivateReason why;
    const bool uberPlane, leaveOutEmptyJars;
};

class PlaneFly_LogicProcess : public LogicProcessTimedBase {
public:
    PlaneFly_LogicProcess(GameCore& core, Point pos, Cell& target, PlaneLuggage luggage);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    const Point pos;
    Cell& target;
    Chip* chip = nullptr;
    const PlaneLuggage luggage;
};
