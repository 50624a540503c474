#pragma once
#include "match3/pieces/Layers.h"

// A chain, named "block" in the code, holds its piece. Only hits on the piece itself break the chain.
struct ChipModelBlock : ChipModelMultiLevelBase {
    ChipModelBlock(Chip& rootChip, const LayerRow& row, const LayerArgs& args)
        : ChipModelMultiLevelBase(rootChip, row, args),
          Mirror(args.mirror) {}
    const bool Mirror; // which of its two pictures is shown
};

// A box is broken by matches of its own colour beside it, and by everything that hits it directly.
struct ChipModelBox : ChipModelMultiLevelBase {
    ChipModelBox(Chip& rootChip, const LayerRow& row, const LayerArgs& args)
        : ChipModelMultiLevelBase(rootChip, row, args),
          BoxColor(args.color) {}
    const ChipColor BoxColor; // colour of the box; the piece inside can have another colour
    HitResultType CheckHit(const HitReason& reason) override;
    void OnHit(const HitReason& reason) override;
    void OnDestroy(const HitReason& reason) override;
};

// A crate, named "stone" in the code.
struct ChipModelStone : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    void OnHit(const HitReason& reason) override;
    void OnDestroy(const HitReason& reason) override;
};
