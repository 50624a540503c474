#include "match3/mechanics/SpiderWebs.h"
#include "match3/board/BoardHash.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Ivy.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/pieces/LogicFactory.h"

LAYER_CLASS(ChipModelSimpleSpiderWeb)
LAYER_CLASS(ChipModelMetalSpiderWeb)

static bool SpinsSimple(const Chip& chip) { return chip.Has(LayerKind::SPIDER) || chip.TopIs(LayerKind::SIMPLE_WEB); }
static bool SpinsMetal(const Chip& chip) { return chip.TopIs(LayerKind::METAL_WEB); }

void ChipModelSimpleSpiderWeb::OnDestroy(const HitReason&) {
    Core().Start<DestroyChipModel_LogicProcess>(*this, DestroyVisualType::IMMIDIATE, "Prefabs/Match3Fx/PREF_FX_RemoveSpiderWeb");
    Core().OnGridStableManagers.SimpleSpiderWebManager.OnSpiderWebDestroyed();
}
void ChipModelMetalSpiderWeb::OnDecrementLevel() { Core().OnGridStableManagers.MetalSpiderWebManager.OnMetalSpiderWebDestroyed(); }
void ChipModelMetalSpiderWeb::OnDestroy(const HitReason& reason) {
    ChipModelMultiLevelBase::OnDestroy(reason);
    Core().OnGridStableManagers.MetalSpiderWebManager.OnMetalSpiderWebDestroyed();
}

namespace {

class GrowBase : public LogicProcessTimedBase {
public:
    using LogicProcessTimedBase::LogicProcessTimedBase;
    void Show(BoardViews& views) const override {
        for (auto* cell : grown) views.Show({.kind = Visual::Kind::web, .to = cell->Pos});
    }

protected:
    // Returns the neighbours of the generators that can be replaced by a web. A piece next to two generators is listed twice.
    std::vector<Chip*> FindVictims(const std::vector<Chip*>& generators) const {
        std::vector<Chip*> victims;
        for (auto* generator : generators)
            for (auto& neighbour : core.Grid.GetAvailableNeighbours(generator->Pos))
                if (neighbour.chip->AllHave(Trait::ReplacedByWeb) && !core.IvyManager.TunerExists(neighbour.chip->Pos))
                    victims.push_back(neighbour.chip);
        return victims;
    }
    void Spin(Chip& victim, LayerKind web) {
        Cell& cell = core.Grid.GetCell(victim.Pos);
        if (cell.Chip != &victim) return; // another web has just taken the piece's place
        core.LevelTasksProgress.OnChipLost(victim);
        core.Start<DestroyChip_LogicProcess>(cell);
        cell.Chip = &LogicFactory::CreateChip(core, cell.Pos, web, {.level = 1});
        core.LevelTasksProgress.OnSpiderWebCreated();
        grown.push_back(&cell);
    }
    std::vector<Cell*> grown;
};

struct GrowSimpleSpiderWeb_LogicProcess : GrowBase {
    using GrowBase::GrowBase;
    void DoOnEnter() override {
        auto victims = FindVictims(core.Grid.GetChipsByFunc(SpinsSimple));
        SetTimer(victims.empty() ? 0 : Constants::Timing_SpiderWebGrow);
        if (victims.empty()) return;
        RandomUtils::Shuffle(victims, core.Random);
        Spin(*victims[0], LayerKind::SIMPLE_WEB);
    }
};

// Adds one web and makes another one thicker. If one of these changes is impossible, makes the other change twice.
struct GrowMetalSpiderWeb_LogicProcess : GrowBase {
    using GrowBase::GrowBase;
    void DoOnEnter() override {
        SetTimer(Constants::Timing_SpiderWebGrow);
        const auto generators = core.Grid.GetChipsByFunc(SpinsMetal);
        auto victims = FindVictims(generators);
        std::vector<ChipModelMetalSpiderWeb*> thin;
        for (auto* generator : generators)
            if (auto* web = static_cast<ChipModelMetalSpiderWeb*>(generator->TopModel); web->CanIncrementLevel()) thin.push_back(web);
        if (!victims.empty()) {
            RandomUtils::Shuffle(victims, core.Random);
            const size_t count = thin.empty() ? std::min<size_t>(2, victims.size()) : 1;
            for (size_t i = 0; i < count; ++i) Spin(*victims[i], LayerKind::METAL_WEB);
        }
        if (thin.empty()) return;
        if (!grown.empty()) {
            auto nearest = std::ranges::min_element(thin, {}, [&](auto* web) { return Point::Distance(web->rootChip.Pos, grown[0]->Pos); });
            core.Start<IncrementModelLevel_LogicProcess>(**nearest);
        } else {
            RandomUtils::Shuffle(thin, core.Random);
            for (size_t i = 0; i < std::min<size_t>(2, thin.size()); ++i) core.Start<IncrementModelLevel_LogicProcess>(*thin[i]);
        }
    }
};

void AddMoves(BoardHash& hash, const std::vector<SpiderGrowMoveData>& moves) {
    for (auto& move : moves) {
        hash.Add(move.AnyGeneratorExistedOnStartMove);
        hash.Add(move.SpiderWebDestroyed);
    }
}

}

// ---- simple

void SimpleSpiderWebManager::OnLevelLoaded() {
    skipGrow = core.Grid.CountLayers(LayerKind::SPIDER) > 0 && core.Grid.CountLayers(LayerKind::SIMPLE_WEB) == 0;
}
void SimpleSpiderWebManager::OnMoveMade() {
    if (skipGrow > 0) --skipGrow;
    else moves.push_back({core.Grid.CountLayers(LayerKind::SPIDER) > 0 || core.Grid.CountLayers(LayerKind::SIMPLE_WEB) > 0});
}
void SimpleSpiderWebManager::OnSpiderWebDestroyed() {
    if (moves.empty()) return;
    moves.back().SpiderWebDestroyed = true;
    if (core.Grid.CountLayers(LayerKind::SIMPLE_WEB) == 0) skipGrow = 1;
}
bool SimpleSpiderWebManager::CheckNeedGrow(const SpiderGrowMoveData& move) const {
    return !move.SpiderWebDestroyed && skipGrow == 0 && move.AnyGeneratorExistedOnStartMove && core.Grid.GetChipByFunc(SpinsSimple);
}
bool SimpleSpiderWebManager::CheckNeedAnyGrow() const {
    return std::ranges::any_of(moves, [this](auto& move) { return CheckNeedGrow(move); });
}
LogicProcessBase& SimpleSpiderWebManager::GetGrowSpiderWebProcess() {
    LogicProcessBase& first = core.Make<EmptyProcess>();
    for (auto& move : moves)
        if (CheckNeedGrow(move)) first.EnqueueSerialProcessToTheEnd(core.Make<GrowSimpleSpiderWeb_LogicProcess>());
    return first;
}
void SimpleSpiderWebManager::AddTo(BoardHash& hash) const { hash.Add(skipGrow), AddMoves(hash, moves); }

// ---- metal

void MetalSpiderWebManager::OnMoveMade() { moves.push_back({core.Grid.GetChipByFunc(SpinsMetal) != nullptr}); }
void MetalSpiderWebManager::OnMetalSpiderWebDestroyed() {
    if (!moves.empty()) moves.back().SpiderWebDestroyed = true;
}
bool MetalSpiderWebManager::CheckNeedGrow(const SpiderGrowMoveData& move) const {
    return !move.SpiderWebDestroyed && move.AnyGeneratorExistedOnStartMove && core.Grid.GetChipByFunc(SpinsMetal);
}
bool MetalSpiderWebManager::CheckNeedAnyGrow() const {
    return std::ranges::any_of(moves, [this](auto& move) { return CheckNeedGrow(move); });
}
LogicProcessBase& MetalSpiderWebManager::GetGrowSpiderWebProcess() {
    LogicProcessBase& first = core.Make<EmptyProcess>();
    for (auto& move : moves)
        if (CheckNeedGrow(move)) first.EnqueueSerialProcessToTheEnd(core.Make<GrowMetalSpiderWeb_LogicProcess>());
    return first;
}
void MetalSpiderWebManager::AddTo(BoardHash& hash) const { AddMoves(hash, moves); }
