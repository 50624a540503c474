#include "match3/moves/StartBoosters.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/pieces/Layers.h"
#include "match3/pieces/LogicFactory.h"

void AddBoostersOnField_LogicProcess::DoOnEnter() {
    static constexpr BonusType bonuses[] = {BonusType::LINE_H, BonusType::BOMB, BonusType::LIGHTNING, BonusType::PLANE};
    for (BoosterId id : boosters) {
        auto chips = core.Grid.GetChipsByFunc([](const Chip& chip) { return chip.TopIs(LayerKind::COLOR); });
        if (chips.empty()) continue;
        RandomUtils::Shuffle(chips, core.Random);
        auto rank = [&](const Chip* chip) {
            return core.LevelStructure.HasBonusPlus(chip->Pos.X, chip->Pos.Y)    ? -1
                   : core.LevelStructure.HasBonusMinus(chip->Pos.X, chip->Pos.Y) ? 1
                                                                                 : 0;
        };
        const Chip* chip = *std::ranges::min_element(chips, {}, rank); // the first one with the best rank
        Cell& cell = core.Grid.GetCell(chip->Pos);
        Chip& bonus = LogicFactory::CreateBonusChip(core, cell.Pos, bonuses[static_cast<int>(id)], false, id == BoosterId::ROCKET);
        core.Start<ReplaceChipProcess_LogicProcess>(cell, bonus);
    }
}
