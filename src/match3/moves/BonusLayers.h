#pragma once
#include "match3/pieces/Layers.h"

// Any hit destroys a bonus, and its destruction triggers it.
class ChipModelBonus_Base : public ChipModelBase {
public:
    using ChipModelBase::ChipModelBase;
    HitResultType CheckHit(const HitReason&) override { return HitResultType::Destroyed; }
};
struct ChipModelBonus_Line : ChipModelBonus_Base {
    using ChipModelBonus_Base::ChipModelBonus_Base;
    void OnDestroy(const HitReason& reason) override;
};
struct ChipModelBonus_Bomb : ChipModelBonus_Base {
    using ChipModelBonus_Base::ChipModelBonus_Base;
    void OnDestroy(const HitReason& reason) override;
};
struct ChipModelBonus_BigBomb : ChipModelBonus_Base {
    using ChipModelBonus_Base::ChipModelBonus_Base;
    void OnDestroy(const HitReason& reason) override;
};
struct ChipModelBonusLightning : ChipModelBonus_Base {
    using ChipModelBonus_Base::ChipModelBonus_Base;
    void OnDestroy(const HitReason& reason) override;
};
struct ChipModelBonus_Plane : ChipModelBonus_Base {
    ChipModelBonus_Plane(Chip& rootChip, const LayerRow& row, const LayerArgs& args)
        : ChipModelBonus_Base(rootChip, row, args),
          UberPlane(args.uberPlane) {}
    const bool UberPlane; // this rocket always flies to what the goals need most
    void OnDestroy(const HitReason& reason) override;
};
