#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"

LAYER_CLASS(ChipModelBlock)
LAYER_CLASS(ChipModelBox)
LAYER_CLASS(ChipModelStone)

namespace {

// Boxes and crates break slowly. The piece under them is frozen until the splinters are gone.
struct DecrementBox : DecrementModelLevel_LogicProcess {
    DecrementBox(GameCore& core, ChipModelMultiLevelBase& model) : DecrementModelLevel_LogicProcess(core, model, 0.67f) {}
    void DoOnExit() override {}
};
struct HoldFrozen : LogicProcessTimedBase {
    HoldFrozen(GameCore& core, Chip& chip, int frames) : LogicProcessTimedBase(core), chip(chip) { SetTimerFrames(frames); }
    void DoOnEnter() override { chip.AddState(ChipState::FREEZED); }
    void DoOnExit() override {
        chip.RemoveState(ChipState::FREEZED);
        core.FallManager.FallFlag = true;
        core.MatchManager.RequestCheck();
    }
    Chip& chip;
};
struct DestroyBox : DestroyChipModel_LogicProcess {
    DestroyBox(GameCore& core, ChipModelBase& model, int breakingFrames)
        : DestroyChipModel_LogicProcess(core, model),
          breakingFrames(breakingFrames) {}
    void DoOnEnter() override {
        DestroyChipModel_LogicProcess::DoOnEnter();
        core.Start<HoldFrozen>(model.rootChip, breakingFrames);
    }
    const int breakingFrames;
};

}

HitResultType ChipModelBox::CheckHit(const HitReason& reason) {
    if (reason.Type == HitReasonType::Neighbour && reason.Color != BoxColor) return HitResultType::None;
    return ChipModelMultiLevelBase::CheckHit(reason);
}
void ChipModelBox::OnHit(const HitReason&) {
    Core().PlaySound(BoardSound::breakBox);
    Core().Start<DecrementBox>(*this);
}
void ChipModelBox::OnDestroy(const HitReason&) {
    Core().PlaySound(BoardSound::breakBox);
    Core().Start<DestroyBox>(*this, 25);
}
void ChipModelStone::OnHit(const HitReason&) { Core().Start<DecrementBox>(*this); }
void ChipModelStone::OnDestroy(const HitReason&) { Core().Start<DestroyBox>(*this, 40); }
