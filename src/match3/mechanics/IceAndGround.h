#pragma once
#include "match3/board/GameCore.h"
#include "match3/board/Layers.h"

// What the lightning does to a covered piece is for the piece to say.
struct ChipModelGroundWithChip : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    bool IsAffectedByLightning() const override { return GetModelUnderMe() && GetModelUnderMe()->IsAffectedByLightning(); }
};
using ChipModelIce = ChipModelGroundWithChip;

struct ChipModelGlass : ChipModelMultiLevelBase {            // amber
    static constexpr int MAX_LEVELS = 5;
    ChipModelGlass(Chip& rootChip, const LayerRow& row, const LayerArgs& args) : ChipModelMultiLevelBase(rootChip, row, args) {
        if (Level > MAX_LEVELS) throw InvalidOperationError("GLASS max levels limit = 5");
    }
};

struct ChipModelGroundWithGold : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    void OnDecrementLevel() override {
        ChipModelMultiLevelBase::OnDecrementLevel();
        Core().PlaySound(BoardSound::breakAcorn);
    }
};
