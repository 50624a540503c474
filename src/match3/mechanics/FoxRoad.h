#pragma once
#include <vector>
#include "foundation/CollectionUtils.h"
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"
#include "match3/pieces/Layers.h"

// The fox walks along a road to its target. Each paw that the player collects is one step, made when the board is at rest.
struct ChipModelFox : ChipModelBase {
    using ChipModelBase::ChipModelBase;
    void OnChangedPosition() override;
};
struct ChipModelFoxMove : ChipModelColor { // a coloured piece with a paw
    using ChipModelColor::ChipModelColor;
    void OnDestroy(const HitReason& reason) override;
};

struct TunerFoxRoad {
    Point Pos;
    FoxDirectionType Direction = FoxDirectionType::NONE;
};

class FoxRoadManager {
public:
    explicit FoxRoadManager(GameCore& core) : core(core) {}
    void OnLevelLoaded();

    Chip* Fox() const { return fox; }
    const std::vector<TunerFoxRoad>& Roads() const { return roads; } // in order, starting at the fox
    bool HasFoxRoad(Point pos) const { return Contains(roads, pos, &TunerFoxRoad::Pos); }
    Point GetNextRoadCell(Point pos) const; // NaN at the end

    void OnFoxMoveChipDestroyed() { ++collected; }
    void SpendCollectedMove() { --collected; }
    bool CheckNeedAnyGrow() const { return collected > 0; }
    void Reset() { collected = 0; }
    LogicProcessBase& GetFoxMoveProcess();

    void SetNeedCheckWinFlag() { needCheck = true; }
    void CheckFoxOnTarget(); // call it once in each logic frame
    void OnFoxCollected() { fox = nullptr; }
    void AddTo(BoardHash& hash) const;

    bool IsEating = false; // the fox eats a paw, so its next step takes longer

private:
    GameCore& core;
    std::vector<TunerFoxRoad> roads;
    Chip *fox = nullptr, *target = nullptr;
    int collected = 0;
    bool needCheck = false;
};
