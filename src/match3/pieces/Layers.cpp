#include "match3/pieces/Layers.h"
#include "match3/board/BoardConstants.h"
#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"

LAYER_CLASS(ChipModelBase)
LAYER_CLASS(ChipModelMultiLevelBase)
LAYER_CLASS(ChipModelColor)
LAYER_CLASS(ChipModelSimpleColor)

ChipModelBase::ChipModelBase(Chip& rootChip, const LayerRow& row, const LayerArgs&)
    : rootChip(rootChip),
      row(row),
      number(rootChip.core.NextNumber()),
      traits(row.traits) {}

void ChipModelBase::OnRemovedFromChip() { Core().PlaySound(row.removed); }

ChipModelBase* ChipModelBase::GetModelUnderMe() const {
    for (int i = 1; i < rootChip.Models.size(); ++i)
        if (rootChip.Models[i] == this) return rootChip.Models[i - 1];
    return nullptr;
}

int ChipModelMultiLevelBase::DecrementLevel() {
    --Level;
    OnDecrementLevel();
    return Level;
}
void ChipModelMultiLevelBase::OnDecrementLevel() { Core().PlaySound(row.lowered); }
void ChipModelMultiLevelBase::OnHit(const HitReason&) { Core().Start<DecrementModelLevel_LogicProcess>(*this); }
void ChipModelMultiLevelBase::OnDestroy(const HitReason&) { Core().Start<DestroyChipModel_LogicProcess>(*this); }

void ChipModelColor::OnDestroy(const HitReason& reason) {
    // A piece that flies into the bonus that its match makes doesn't burst.
    const char* fx = reason.IsMatchMerger() ? "" : Match3Prefs::RemoveChipFx(Color);
    Core().Start<DestroyChipModel_LogicProcess>(*this, DestroyVisualType::SHRINK, fx);
}

void ChipModelSimpleColor::OnDestroy(const HitReason& reason) {
    Match3EventManager::OnEvent({.kind = Match3Event::SimpleColorChipModelDestroy, .ChipModel = this, .hitReason = &reason});
    ChipModelColor::OnDestroy(reason);
}
