#pragma once
#include "match3/board/Layers.h"

// No hit touches a lock. Any key opens any lock: when it is destroyed it flies to one that still needs it.
struct ChipModelLock : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    int KeysInFlyInMe = 0;
    HitResultType CheckHit(const HitReason&) override { return HitResultType::None; }
};
class ChipModelLockKey : public ChipModelColor {
public:
    using ChipModelColor::ChipModelColor;
    void OnDestroy(const HitReason& reason) override;

private:
    ChipModelLock* FindLock() const;
};
