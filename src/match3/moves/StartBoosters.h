#pragma once
#include "match3/board/GameCore.h"

// Each chosen booster turns a random plain piece into a bonus: where the designer prefers it, while there is one.
struct AddBoostersOnField_LogicProcess : ImmidiateProcessBase {
    AddBoostersOnField_LogicProcess(GameCore& core, std::vector<BoosterId> boosters)
        : ImmidiateProcessBase(core),
          boosters(std::move(boosters)) {}
    void DoOnEnter() override;
    const std::vector<BoosterId> boosters;
};
