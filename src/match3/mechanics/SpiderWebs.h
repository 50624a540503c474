#pragma once
#include <vector>
#include "match3/board/LogicProcess.h"
#include "match3/pieces/Layers.h"

// Webs replace pieces and spread once per move, unless a web was destroyed in that move. Simple webs spread from spiders and from
// each other; metal webs have two levels.
struct ChipModelSimpleSpiderWeb : ChipModelBase {
    using ChipModelBase::ChipModelBase;
    HitResultType CheckHit(const HitReason&) override { return HitResultType::Destroyed; }
    void OnDestroy(const HitReason& reason) override;
};
struct ChipModelMetalSpiderWeb : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    bool CanIncrementLevel() const { return Level == 1; }
    void OnDecrementLevel() override;
    void OnDestroy(const HitReason& reason) override;
};

// One record for each move since the board was last at rest.
struct SpiderGrowMoveData {
    bool AnyGeneratorExistedOnStartMove = false, SpiderWebDestroyed = false;
};

class SimpleSpiderWebManager {
public:
    explicit SimpleSpiderWebManager(GameCore& core) : core(core) {}
    void OnLevelLoaded();
    void OnMoveMade();
    void OnSpiderWebDestroyed();
    bool CheckNeedAnyGrow() const;
    LogicProcessBase& GetGrowSpiderWebProcess();
    void Reset() { moves.clear(); }
    void AddTo(BoardHash& hash) const;

private:
    bool CheckNeedGrow(const SpiderGrowMoveData& move) const;
    GameCore& core;
    std::vector<SpiderGrowMoveData> moves;
    int skipGrow = 0; // how many more moves pass without a new web
};

class MetalSpiderWebManager {
public:
    explicit MetalSpiderWebManager(GameCore& core) : core(core) {}
    void OnMoveMade();
    void OnMetalSpiderWebDestroyed();
    bool CheckNeedAnyGrow() const;
    LogicProcessBase& GetGrowSpiderWebProcess();
    void Reset() { moves.clear(); }
    void AddTo(BoardHash& hash) const;

private:
    bool CheckNeedGrow(const SpiderGrowMoveData& move) const;
    GameCore& core;
    std::vector<SpiderGrowMoveData> moves;
};
