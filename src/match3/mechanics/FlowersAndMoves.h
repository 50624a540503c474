#pragma once
#include "match3/board/Layers.h"

// A flower opens hit by hit and bursts at the last one; the burst reaches other flowers only.
struct ChipModelFlower : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    void OnDestroy(const HitReason& reason) override;
};

// Gives moves: as many as its level.
struct ChipModelAddMoves : ChipModelBase {
    ChipModelAddMoves(Chip& rootChip, const LayerRow& row, const LayerArgs& args) : ChipModelBase(rootChip, row, args), Level(args.level) {}
    const int Level;
    int GetLevel() const override { return Level; }
    HitResultType CheckHit(const HitReason&) override { return HitResultType::Destroyed; }
    void OnDestroy(const HitReason& reason) override;
};
