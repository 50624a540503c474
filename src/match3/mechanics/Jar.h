#pragma once
#include "match3/board/Layers.h"

// An empty jar takes the colour of the first match beside it; the next one of that colour breaks it.
class ChipModelJar : public ChipModelBase {
public:
    ChipModelJar(Chip& rootChip, const LayerRow& row, const LayerArgs& args) : ChipModelBase(rootChip, row, args) { SetColor(args.color); }
    ChipColor GetColor() const override { return color; }
    HitResultType CheckHit(const HitReason& reason) override;
    void OnHit(const HitReason& reason) override;
    void OnDestroy(const HitReason& reason) override;

private:
    void SetColor(ChipColor newColor);
    ChipColor color = ChipColor::NONE;
};
