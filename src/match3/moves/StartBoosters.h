#pragma once
#include "match3/board/GameCore.h"

// Turns a random plain piece into a bonus for each chosen booster. Cells that the designer prefers are used first, cells to avoid
// last.
struct AddBoostersOnField_LogicProcess : ImmidiateProcessBase {
    AddBoostersOnField_LogicProcess(GameCore& core, std::vector<BoosterId> boosters)
        : ImmidiateProcessBase(core),
          boosters(std::move(boosters)) {}
    void DoOnEnter() override;
    const std::vector<BoosterId> boosters;
};
