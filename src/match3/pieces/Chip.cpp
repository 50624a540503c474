#include "match3/pieces/Chip.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/pieces/Layers.h"

void LayerStack::Insert(int index, ChipModelBase* layer) {
    if (count == static_cast<int>(layers.size())) throw InvalidOperationError("Too many layers on one piece");
    std::move_backward(begin() + index, begin() + count, layers.begin() + count + 1);
    layers[static_cast<size_t>(index)] = layer;
    ++count;
}
bool LayerStack::Remove(const ChipModelBase* layer) {
    auto there = std::find(layers.begin(), layers.begin() + count, layer);
    if (there == layers.begin() + count) return false;
    std::move(there + 1, layers.begin() + count, there);
    --count;
    return true;
}

Chip::Chip(GameCore& core, Point pos) : Pos(pos), core(core), number(core.NextNumber()) {}

void Chip::AddModel(ChipModelBase& model) {
    if (Has(model.Kind()))
        throw InvalidOperationError("2 models of same type in one CHIP! " +
                                    std::string(model.row.piece.empty() ? model.row.cover : model.row.piece));
    Models.Insert(Models.size(), &model);
    model.OnAddedIntoChip();
    UpdateTraits();
}
void Chip::AddModelsAt(const std::vector<ChipModelBase*>& models, int index) {
    for (auto* model : models) {
        Models.Insert(index++, model);
        model->OnAddedIntoChip();
    }
    UpdateTraits();
}
void Chip::RemoveModel(ChipModelBase& model) {
    if (!Models.Remove(&model)) return;
    model.OnRemovedFromChip();
    UpdateTraits();
}
ChipModelBase* Chip::Find(LayerKind kind) const {
    for (auto* model : Models)
        if (model->Kind() == kind) return model;
    return nullptr;
}

void Chip::UpdateTraits() {
    ++core.PiecesVersion;
    TopModel = Models.empty() ? nullptr : Models.back();
    topTraits = TopModel ? TopModel->traits : 0;
    allTraits = ~0ull;
    anyTraits = kinds = 0;
    bonus = BonusType::NONE;
    for (auto* model : Models) {
        allTraits &= model->traits;
        anyTraits |= model->traits;
        kinds |= 1ull << static_cast<int>(model->Kind());
        if (bonus == BonusType::NONE) bonus = model->row.bonus;
    }
}

bool Chip::IsHittableByHitReason(const HitReason& reason) const {
    switch (reason.Type) {
    case HitReasonType::Match3:
    case HitReasonType::Match4l:
    case HitReasonType::Match5l:
    case HitReasonType::MatchCross: return TopHas(Trait::Matchable);
    case HitReasonType::Neighbour: return TopHas(Trait::NeighbourHittable);
    case HitReasonType::DoubleClick: return TopIsBonus();
    case HitReasonType::Flower: return TopHas(Trait::HitByFlower);
    default: return true; // includes Match2x2: a square match hits its pieces, whatever covers them
    }
}

void Chip::OnChangedPosition() {
    LastTimeChangePos = core.Frame();
    for (int i = Models.size() - 1; i >= 0; --i) Models[i]->OnChangedPosition();
}

void Chip::AddTo(BoardHash& hash) const {
    hash.Add(LastTimeChangePos);
    hash.Add(ContiniousFallsCount);
    hash.Add(Color);
    for (int state : states) hash.Add(state);
    for (auto* model : Models) {
        hash.Add(model->row.name);
        hash.Add(model->GetLevel());
        hash.Add(model->GetColor());
        hash.Add(model->traits ^ model->row.traits);
    }
}

void Cell::AddTo(BoardHash& hash) const {
    for (int state : states) hash.Add(state);
    hash.Add(HasSlowFallFromMeNow);
    hash.Add(Chip != nullptr);
    if (Chip) Chip->AddTo(hash);
}
