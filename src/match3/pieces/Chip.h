#pragma once
#include <array>
#include "match3/board/HitReason.h"
#include "match3/pieces/LayerRow.h"

class BoardHash;
class ChipModelBase;
class GameCore;

enum class ChipState { FALLING, BORNING, SWAPING, FREEZED, PROTECTED_FROM_HIT };
constexpr int chipStateCount = 5;

// The layers of a piece, from the bottom up.
class LayerStack {
public:
    int size() const { return count; }
    bool empty() const { return count == 0; }
    ChipModelBase* operator[](int i) const { return layers[static_cast<size_t>(i)]; }
    ChipModelBase* back() const { return layers[static_cast<size_t>(count) - 1]; }
    auto begin() const { return layers.begin(); }
    auto end() const { return layers.begin() + count; }
    void Insert(int index, ChipModelBase* layer);
    bool Remove(const ChipModelBase* layer);

private:
    std::array<ChipModelBase*, 12> layers{};
    int count = 0;
};

// The piece in a cell: a stack of layers. Most of its properties are those of the top layer, some depend on all layers. The code
// for falling and matching reads some members of all pieces many times per move, so these are next to each other in memory.
class alignas(64) Chip {
    unsigned held = 0; // the states that are set, one bit each
    uint64_t topTraits = 0, allTraits = ~0ull;

public:
    Chip(GameCore& core, Point pos);

    ChipColor Color = ChipColor::NONE; // set by the layers that have a colour
    int ContiniousFallsCount = 0;
    Point Pos;
    int LastTimeChangePos = 0; // logic frame in which the piece last moved
    ChipModelBase* TopModel = nullptr;
    GameCore& core;
    const int number; // unique in its level
    LayerStack Models;

    // ---- states; counted, because several processes can set the same one at the same time
    void AddState(ChipState state) {
        if (++states[static_cast<int>(state)] > 0) held |= Bit(state);
    }
    void RemoveState(ChipState state) {
        if (--states[static_cast<int>(state)] <= 0) held &= ~Bit(state);
    }
    bool Is(ChipState state) const { return held & Bit(state); }
    bool IsIdle() const { return held == 0; } // no state is set

    // ---- layers
    bool Has(LayerKind kind) const { return kinds >> static_cast<int>(kind) & 1; }
    bool TopIs(LayerKind kind) const;
    void AddModel(ChipModelBase& model); // puts it on top; throws if the piece has a layer of its kind already
    void AddModelsAt(const std::vector<ChipModelBase*>& models, int index); // inserts them at this index, below the top layer
    void RemoveTopModel() { RemoveModel(*TopModel); }
    void RemoveModel(ChipModelBase& model);
    ChipModelBase* Find(LayerKind kind) const; // the lowest layer of this kind, or null
    void UpdateTraits();                       // call it when the `traits` of a layer have changed

    // ---- properties; those ending in Now also depend on the states
    bool IsMatchable() const { return allTraits & Trait::Matchable; }
    bool CanBeMatchedNow() const { return IsMatchable() && !(held & (moving | Bit(ChipState::FREEZED))); }
    bool CanSwapNow() const { return IsIdle() && TopHas(Trait::Swapable); }
    bool CanFallNow() const { return !(held & (moving | Bit(ChipState::FREEZED))) && TopHas(Trait::Fallable); }
    bool IsStaticFallable() const { return TopHas(Trait::Fallable); }
    bool CanBeHittedNow() const { return !(held & (moving | Bit(ChipState::PROTECTED_FROM_HIT))); }
    bool IsHittableByHitReason(const HitReason& reason) const;
    bool HasAnyBlocker() const { return TopHas(Trait::Blocker); }
    bool CanGenerateBonusByMatchInMe() const { return !HasAnyBlocker(); }
    BonusType GetBonusType() const { return bonus; } // the kind of the lowest layer that is a bonus
    bool IsBonus() const { return bonus != BonusType::NONE; }
    bool TopIsBonus() const;
    bool IsUndestroyable() const { return AnyHas(Trait::Undestroyable); }
    bool TopHas(uint64_t trait) const { return (topTraits & trait) == trait; }
    bool AllHave(uint64_t trait) const { return (allTraits & trait) == trait; }
    bool AnyHas(uint64_t trait) const { return anyTraits & trait; }
    bool IsValidForBeingAffectedByLightning() const;
    bool IsValidForBeingReplacedByBonusByLightning(ChipColor color) const { return TopIs(LayerKind::COLOR) && Color == color; }
    bool IsValidForFoxMoveSwap() const { return IsIdle() && (topTraits & (Trait::Swapable | Trait::Fallable)); }
    bool IsValidForBirdMoveSwap() const { return IsIdle() && AllHave(Trait::BirdMoveSwap); }
    bool CanBeTaskTarget() const { return TopIs(LayerKind::FOX) || TopIs(LayerKind::BIRD); }

    void OnChangedPosition();
    void AddTo(BoardHash& hash) const;

private:
    static constexpr unsigned Bit(ChipState state) { return 1u << static_cast<int>(state); }
    static constexpr unsigned moving = 0b111; // the bits of the states for falling, being born and swapping

    uint64_t anyTraits = 0, kinds = 0;
    BonusType bonus = BonusType::NONE;
    int states[chipStateCount] = {};
};
