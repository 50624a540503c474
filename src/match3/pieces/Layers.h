#pragma once
#include <string>
#include "match3/pieces/Chip.h"

enum class HitResultType { None, Destroyed, Hitted };

// One layer of a piece. The properties of its kind are a row in LayerTable.h; special behaviour is a small class in match3/mechanics.
class ChipModelBase {
public:
    ChipModelBase(Chip& rootChip, const LayerRow& row, const LayerArgs&);
    ChipModelBase(const ChipModelBase&) = delete;

    Chip& rootChip;
    const LayerRow& row;
    const int number; // unique in its level
    uint64_t traits;  // copied from its row; a few layers change theirs and then call rootChip.UpdateTraits()
    LayerKind Kind() const { return row.kind; }

    // ---- hits: CheckHit of the top layer returns the result, then OnHit or OnDestroy carries it out
    virtual HitResultType CheckHit(const HitReason&) { return HitResultType::None; }
    virtual void OnHit(const HitReason&) {} // the layer was hit, but stays
    virtual void OnDestroy(const HitReason&) {}

    virtual ChipColor GetColor() const { return ChipColor::NONE; }
    virtual int GetLevel() const { return 0; }
    virtual bool IsAffectedByLightning() const { return traits & Trait::HitByLightning; }
    virtual bool CanSpredJamIfHit() const { return true; }

    // ---- changes in the piece's stack of layers
    virtual void OnAddedIntoChip() {}
    virtual void OnRemovedFromChip(); // plays the sound of the layer
    virtual void OnChangedPosition() {}
    virtual void OnBecameTopModel() {}

protected:
    GameCore& Core() const { return rootChip.core; }
    ChipModelBase* GetModelUnderMe() const;
};

// A layer that takes several hits.
class ChipModelMultiLevelBase : public ChipModelBase {
public:
    ChipModelMultiLevelBase(Chip& rootChip, const LayerRow& row, const LayerArgs& args)
        : ChipModelBase(rootChip, row, args),
          Level(args.level) {}
    int Level; // hits still needed

    int GetLevel() const override { return Level; }
    int DecrementLevel();
    int IncrementLevel() { return ++Level; }
    virtual void OnDecrementLevel(); // plays the layer's sound for losing a level
    bool CanSpredJamIfHit() const override { return Level == 1 && rootChip.Models.size() < 3; }
    HitResultType CheckHit(const HitReason&) override { return Level < 2 ? HitResultType::Destroyed : HitResultType::Hitted; }
    void OnHit(const HitReason& reason) override;
    void OnDestroy(const HitReason& reason) override;
};

// A layer that gives its piece a colour for matches. The layer ARROW (a coloured piece with an arrow) uses this class directly.
class ChipModelColor : public ChipModelBase {
public:
    ChipModelColor(Chip& rootChip, const LayerRow& row, const LayerArgs& args) : ChipModelBase(rootChip, row, args), Color(args.color) {}
    const ChipColor Color;
    ChipColor GetColor() const override { return Color; }
    HitResultType CheckHit(const HitReason&) override { return HitResultType::Destroyed; }
    void OnDestroy(const HitReason& reason) override;
    void OnAddedIntoChip() override { rootChip.Color = Color; }
    void OnRemovedFromChip() override { rootChip.Color = ChipColor::NONE; }
};

class ChipModelSimpleColor : public ChipModelColor {
public:
    using ChipModelColor::ChipModelColor;
    void OnDestroy(const HitReason& reason) override;
};

// Defines the function that creates a layer of this class. Every class in LayerTable.h needs it in its source file.
#define LAYER_CLASS(Class)                                                               \
    ChipModelBase& Make##Class(Chip& chip, const LayerRow& row, const LayerArgs& args) { \
        return chip.core.Memory.Make<Class>(chip, row, args);                            \
    }

inline bool Chip::TopIs(LayerKind kind) const { return TopModel && TopModel->Kind() == kind; }
inline bool Chip::TopIsBonus() const { return TopModel && TopModel->row.bonus != BonusType::NONE; }
inline bool Chip::IsValidForBeingAffectedByLightning() const { return TopModel->IsAffectedByLightning(); }
