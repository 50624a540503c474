#include "match3/moves/BonusLayers.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/Explosions.h"
#include "match3/moves/Lightning.h"
#include "match3/moves/Planes.h"

LAYER_CLASS(ChipModelBonus_Line)
LAYER_CLASS(ChipModelBonus_Bomb)
LAYER_CLASS(ChipModelBonus_BigBomb)
LAYER_CLASS(ChipModelBonusLightning)
LAYER_CLASS(ChipModelBonus_Plane)

void ChipModelBonus_Line::OnDestroy(const HitReason&) {
    const Point pos = rootChip.Pos;
    Core().Start<DestroyChipModel_LogicProcess>(*this, DestroyVisualType::SHRINK);
    Core().Start<ExplodeLine_LogicProcess>(pos, BonusHelper::GetLineDirection(row.bonus));
}
void ChipModelBonus_Bomb::OnDestroy(const HitReason&) {
    Core().Start<DestroyChipModel_LogicProcess>(*this);
    Core().ProcessManager.StartLogicProcess(*BonusHelper::GetActivateBonusProcess(Core(), row.bonus, rootChip.Pos, false));
}
void ChipModelBonus_BigBomb::OnDestroy(const HitReason&) {
    Core().Start<DestroyChipModel_LogicProcess>(*this);
    Core().ProcessManager.StartLogicProcess(*BonusHelper::GetActivateBonusProcess(Core(), row.bonus, rootChip.Pos, false));
}
void ChipModelBonusLightning::OnDestroy(const HitReason& reason) {
    if (reason.Type == HitReasonType::TwoLightnings) { // the wave of two rainbows triggers no other rainbow
        Core().Start<DestroyChipModel_LogicProcess>(*this);
        return;
    }
    Core().Start<DestroyLightningChipModelLogicProcess>(*this);
    Core().Start<ActivateLightning_LogicProcess>(rootChip.Pos, reason);
}
void ChipModelBonus_Plane::OnDestroy(const HitReason& reason) {
    const auto why = reason.Type == HitReasonType::LightningFtBonusAutoGenerateAutoHit ? PlaneActivateReason::PlaneFeatLightning
                                                                                       : PlaneActivateReason::Common;
    Core().Start<ExplodeBomb_LogicProcess>(rootChip.Pos, Constants::PlaneActivateRadius, "Prefabs/Match3Fx/PREF_FX_ActivatePlane");
    Core().Start<DestroyChipModel_LogicProcess>(*this, DestroyVisualType::SHRINK);
    Core().StartAfter<FindTargetAndCreatePlane_LogicProcess>(FrameManager::FramesToTime(2), rootChip.Pos, PlaneLuggage{}, why, UberPlane);
}
