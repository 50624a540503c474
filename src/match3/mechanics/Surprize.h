#pragma once
#include "match3/board/Layers.h"

// A bag matches like a piece of its colour. What is in it is drawn when it opens.
class ChipModelSurprize : public ChipModelColor {
public:
    using ChipModelColor::ChipModelColor;
    HitResultType CheckHit(const HitReason& reason) override { return IsMergePoint(reason) ? HitResultType::Destroyed : HitResultType::Hitted; }
    void OnHit(const HitReason& reason) override { Open(reason); }
    void OnDestroy(const HitReason& reason) override { Open(reason); }
    void OnRemovedFromChip() override {}            // the content's colour stays

private:
    bool IsMergePoint(const HitReason& reason) const;       // a bonus is made right here, and nothing comes out
    void Open(const HitReason& reason);
};
