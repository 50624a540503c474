#include "match3/board/GameCore.h"
#include "match3/pieces/Layers.h"

// Ice, and earth over a piece. A rainbow ("lightning" in the code) hits them only if it would hit the layer below.
struct ChipModelThinCover : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    bool IsAffectedByLightning() const override { return GetModelUnderMe() && GetModelUnderMe()->IsAffectedByLightning(); }
};
LAYER_CLASS(ChipModelThinCover)

struct ChipModelGlass : ChipModelMultiLevelBase { // amber, named "glass" in the code
    static constexpr int MAX_LEVELS = 5;
    ChipModelGlass(Chip& rootChip, const LayerRow& row, const LayerArgs& args) : ChipModelMultiLevelBase(rootChip, row, args) {
        if (Level > MAX_LEVELS) throw InvalidOperationError("GLASS max levels limit = 5");
    }
};
LAYER_CLASS(ChipModelGlass)

struct ChipModelGroundWithGold : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    void OnDecrementLevel() override {
        ChipModelMultiLevelBase::OnDecrementLevel();
        Core().PlaySound(BoardSound::breakAcorn);
    }
};
LAYER_CLASS(ChipModelGroundWithGold)
