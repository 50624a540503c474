#include "match3/moves/OnGridStableManagers.h"
#include "match3/board/BoardBuilder.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Birds.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/SpiderWebs.h"

OnGridStableManagers::OnGridStableManagers(GameCore& core, const LevelStructure& level)
    : SimpleSpiderWebManager(core.Memory.Make<::SimpleSpiderWebManager>(core)),
      MetalSpiderWebManager(core.Memory.Make<::MetalSpiderWebManager>(core)),
      FoxRoadManager(core.Memory.Make<::FoxRoadManager>(core)),
      BirdManager(core.Memory.Make<::BirdManager>(core, level)),
      core(core) {}

void OnGridStableManagers::OnMoveMade() {
    IsWaitingForStable = true;
    SimpleSpiderWebManager.OnMoveMade();
    MetalSpiderWebManager.OnMoveMade();
}
void OnGridStableManagers::Update() {
    if (IsWaitingForStable && !core.ProcessManager.ProcessExists()) OnGridStable();
}
void OnGridStableManagers::Reset() {
    IsWaitingForStable = HasReshuffled = false;
    SimpleSpiderWebManager.Reset();
    MetalSpiderWebManager.Reset();
    FoxRoadManager.Reset();
    BirdManager.Reset();
}

namespace {

struct CheckDefeatProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override {
        if (core.TurnsManager.turns < 1 && !core.LevelTasksProgress.IsComplete() && !core.IsNoMovesDefeat())
            core.OnPreDefeat(DefeatReason::NO_TURNS);
    }
};
struct CheckWinProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override {
        if (core.LevelTasksProgress.IsComplete()) core.GameFinishedPlayerWin();
    }
};
struct ResetFieldStableManagersProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override { core.OnGridStableManagers.Reset(); }
};

struct PostGridStableMechanismsProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override {
        // A reshuffle can leave a square of one colour, which is a match. In that case, the processes below start only after the
        // match, when the board is at rest again.
        if (core.OnGridStableManagers.HasReshuffled && ColorMap(core.Grid).HasRunOrSquare()) {
            core.OnGridStableManagers.Reset();
            core.OnGridStableManagers.IsWaitingForStable = true;
            return;
        }
        core.Start<CalculateHint_LogicProcess>();
        core.Start<ResetFieldStableManagersProcess>();
        core.Start<CheckDefeatProcess>();
        core.Start<CheckWinProcess>();
        core.Start<EnableInput_LogicProcess>();
    }
};

struct CheckNeedReshuffle_LogicProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override {
        if (ReshuffleHelper::NeedReshuffle(core)) AddChildProcess(core.Make<Reshuffle_LogicProcess>());
    }
};

}

void OnGridStableManagers::OnGridStable() {
    LogicProcessBase& first = core.Make<DisableInput_LogicProcess>();
    if (SimpleSpiderWebManager.CheckNeedAnyGrow()) first.EnqueueSerialProcessToTheEnd(SimpleSpiderWebManager.GetGrowSpiderWebProcess());
    if (MetalSpiderWebManager.CheckNeedAnyGrow()) first.EnqueueSerialProcessToTheEnd(MetalSpiderWebManager.GetGrowSpiderWebProcess());
    if (FoxRoadManager.CheckNeedAnyGrow()) first.EnqueueSerialProcessToTheEnd(FoxRoadManager.GetFoxMoveProcess());
    if (BirdManager.CheckNeedAnyMove()) first.EnqueueSerialProcessToTheEnd(BirdManager.GetBirdMoveProcess());
    first.EnqueueSerialProcessToTheEnd(core.Make<CheckNeedReshuffle_LogicProcess>());
    first.EnqueueSerialProcessToTheEnd(core.Make<PostGridStableMechanismsProcess>());
    Match3EventManager::OnEvent({.kind = Match3Event::OnGridStable});
    core.ProcessManager.StartLogicProcess(first);
}

void TurnsManager::SendChange() { core.SendEvent(TurnCountChangedEvent()); }

void Reshuffle_LogicProcess::DoOnEnter() {
    auto chips = ReshuffleHelper::GetChipsToShuffle(core);
    for (auto* chip : chips) pieces.emplace_back(chip->number, chip->Pos);
    canBeDone = !chips.empty() && ReshuffleHelper::DoReshuffle(core, chips);
    SetTimer(canBeDone ? Constants::ReshuffleDuration : 0);
    core.OnGridStableManagers.HasReshuffled = canBeDone;
    if (!canBeDone && !core.LevelTasksProgress.IsComplete()) core.OnPreDefeat(DefeatReason::NO_AVAILABLE_MOVES);
}
void Reshuffle_LogicProcess::DoOnExit() {
    core.MatchManager.RequestCheck();
    core.FallManager.FallFlag = true;
}
void Reshuffle_LogicProcess::Show(BoardViews& views) const {
    if (!canBeDone) return;
    Visual visual{.kind = Visual::Kind::shuffle, .frames = DurationFrames()};
    for (auto& [number, pos] : pieces) {
        visual.pieces.push_back(number);
        visual.cells.push_back(pos);
    }
    views.Show(visual);
}
