#pragma once
#include <string>
#include "match3/board/Chip.h"

enum class HitResultType { None, Destroyed, Hitted };

// One layer of a piece. What all of a kind answer is a row in LayerTable.h; what a kind does is a small class in mechanics.
class ChipModelBase {
public:
    ChipModelBase(Chip& rootChip, const LayerRow& row, const LayerArgs&);
    ChipModelBase(const ChipModelBase&) = delete;

    Chip& rootChip;
    const LayerRow& row;
    const int number;                           // never repeats in a level
    uint64_t answers;                           // its row's; a few change during its life (then: rootChip.RefreshAnswers())
    LayerKind Kind() const { return row.kind; }

    // ---- hits: the top layer decides, then does it
    virtual HitResultType CheckHit(const HitReason&) { return HitResultType::None; }
    virtual void OnHit(const HitReason&) {}     // it takes the hit and stays
    virtual void OnDestroy(const HitReason&) {}

    virtual ChipColor GetColor() const { return ChipColor::NONE; }
    virtual int GetLevel() const { return 0; }
    virtual bool IsAffectedByLightning() const { return answers & Answer::HitByLightning; }
    virtual bool CanSpredJamIfHit() const { return true; }

    // ---- its life in the stack
    virtual void OnAddedIntoChip() {}
    virtual void OnRemovedFromChip();           // plays its sound
    virtual void OnChangedPosition() {}
    virtual void OnBecameTopModel() {}

protected:
    GameCore& Core() const { return rootChip.core; }
    ChipModelBase* GetModelUnderMe() const;
};

// Takes several hits.
class ChipModelMultiLevelBase : public ChipModelBase {
public:
    ChipModelMultiLevelBase(Chip& rootChip, const LayerRow& row, const LayerArgs& args)
        : ChipModelBase(rootChip, row, args),
          Level(args.level) {}
    int Level;                                  // hits still needed

    int GetLevel() const override { return Level; }
    int DecrementLevel();
    int IncrementLevel() { return ++Level; }
    virtual void OnDecrementLevel();            // plays the sound of its row
    bool CanSpredJamIfHit() const override { return Level == 1 && rootChip.Models.size() < 3; }
    HitResultType CheckHit(const HitReason&) override { return Level < 2 ? HitResultType::Destroyed : HitResultType::Hitted; }
    void OnHit(const HitReason& reason) override;
    void OnDestroy(const HitReason& reason) override;
};

// Has a colour and matches by it. An arrow is no more than this.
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

// In the source file of a class that the layers' table names.
#define LAYER_CLASS(Class)                                                               \
    ChipModelBase& Make##Class(Chip& chip, const LayerRow& row, const LayerArgs& args) { \
        return chip.core.Memory.Make<Class>(chip, row, args);                            \
    }

inline bool Chip::TopIs(LayerKind kind) const { return TopModel && TopModel->Kind() == kind; }
inline bool Chip::TopIsBonus() const { return TopModel && TopModel->row.bonus != BonusType::NONE; }
inline bool Chip::IsValidForBeingAffectedByLightning() const { return TopModel->IsAffectedByLightning(); }
