#include "match3/moves/Lightning.h"
#include "foundation/CollectionUtils.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/HitCell.h"
#include "match3/pieces/Layers.h"
#include "match3/pieces/LogicFactory.h"

ActivateLightning_LogicProcess::ActivateLightning_LogicProcess(GameCore& core, Point pos, const HitReason& reason)
    : LogicProcessTimedBase(core, 1.34f),
      main(core.Grid.GetCell(pos)),
      reason(reason) {}

void ActivateLightning_LogicProcess::DoOnEnter() {
    core.PlaySound(BoardSound::rainbow);
    main.AddState(CellState::LOCK_FROM_FALL_IN_ME);
    const ChipModelBase* partner = reason.Type == HitReasonType::SwapActivate ? reason.SwapPartner : nullptr;
    if (!partner) DestroyChipsOfColor(GetRandomColorForLightning(false));
    else if (partner->GetColor() != ChipColor::NONE && partner->row.IsColoured()) DestroyChipsOfColor(partner->GetColor());
    else if (partner->row.bonus != BonusType::NONE) GenerateBonusesOfTypeAndActivate(partner->row.bonus, 100);
}
void ActivateLightning_LogicProcess::DoOnExit() {
    main.RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    core.FallManager.FallFlag = true;
}

std::vector<Cell*> ActivateLightning_LogicProcess::TargetsOf(ChipColor color, bool makesBonuses) const {
    std::vector<Cell*> targets;
    for (auto* cell : core.Grid.GetAllExistingCells()) {
        const Chip* chip = cell->Chip;
        if (cell == &main || !chip || chip->Color != color || !chip->CanBeHittedNow()) continue;
        if (makesBonuses ? chip->IsValidForBeingReplacedByBonusByLightning(color) : chip->IsValidForBeingAffectedByLightning())
            targets.push_back(cell);
    }
    return targets;
}

ChipColor ActivateLightning_LogicProcess::GetRandomColorForLightning(bool makesBonuses) const {
    std::vector<ChipColor> available, allowed, banned;
    core.Grid.ForeachExistingChip([&](const Chip& chip) {
        if (chip.Color != ChipColor::NONE) CollectionUtils::AddDistinct(available, chip.Color);
    });
    if (available.empty()) return ChipColor::NONE;
    // Rainbows that go off at the same time take different colours if possible.
    core.ProcessManager.EachRunning([&](const LogicProcessBase& process) {
        if (auto* beam = dynamic_cast<const FreezeAndDestroyCellByLightning_LogicProcess*>(&process)) banned.push_back(beam->GetColor());
    });
    for (ChipColor color : available)
        if (!Contains(banned, color)) allowed.push_back(color);
    if (allowed.empty()) allowed = available;
    RandomUtils::Shuffle(allowed, core.Random);
    // Takes the first colour that has a target. Of some colours, all pieces may be in boxes or crates.
    allowed.insert(allowed.end(), available.begin(), available.end());
    auto hits = std::ranges::find_if(allowed, [&](ChipColor color) { return !TargetsOf(color, makesBonuses).empty(); });
    return hits == allowed.end() ? allowed[0] : *hits;
}

void ActivateLightning_LogicProcess::DestroyChipsOfColor(ChipColor color) {
    if (color == ChipColor::NONE) return;
    struct Target {
        Cell* cell;
        float angle;
    };
    std::vector<Target> targets;
    std::vector<Point> points;
    for (auto* cell : TargetsOf(color, false)) {
        const Point d = cell->Pos - main.Pos;
        targets.push_back({cell, static_cast<float>(std::atan2(static_cast<double>(d.X), static_cast<double>(-d.Y)))});
        points.push_back(cell->Pos);
    }
    core.IvyManager.OnMoveMade(main.Pos, main.Pos, points);
    std::ranges::stable_sort(targets, {}, &Target::angle); // clockwise; the cells straight below come last
    const float step = Constants::LightningsStartDuration / static_cast<float>(targets.size());
    for (size_t i = 0; i < targets.size(); ++i)
        core.Start<FreezeAndDestroyCellByLightning_LogicProcess>(main.Pos, *targets[i].cell, step * static_cast<float>(i));
}

void ActivateLightning_LogicProcess::GenerateBonusesOfTypeAndActivate(BonusType type, size_t countMax) {
    std::vector<Cell*> cells = TargetsOf(GetRandomColorForLightning(true), true);
    RandomUtils::Shuffle(cells, core.Random);
    if (cells.size() > countMax) cells.resize(countMax);
    const float remainTime = FrameManager::FramesToTime(DurationFrames());
    for (auto* cell : cells) core.Start<CreateBonusByLightning_LogicProcess>(main.Pos, *cell, type, remainTime);
}
void ActivateLightning_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::blast, .to = main.Pos, .effect = "Prefabs/Match3Fx/Rainbow/RainbowDestroyFx"});
}

FreezeAndDestroyCellByLightning_LogicProcess::FreezeAndDestroyCellByLightning_LogicProcess(GameCore& core, Point lightningPos, Cell& cell,
                                                                                           float delay)
    : LogicProcessTimedBase(core, Constants::RainbowDestroyDelay + 1.2f),
      lightningPos(lightningPos),
      cell(cell),
      delay(delay) {
    AddChildProcess(core.Make<HitCell_LogicProcess>(cell, HitReasons::FromJam(core, HitReasonType::Lightning, lightningPos)));
}
void FreezeAndDestroyCellByLightning_LogicProcess::DoOnEnter() {
    chip = cell.Chip;
    chip->AddState(ChipState::PROTECTED_FROM_HIT);
    chip->AddState(ChipState::FREEZED);
}
void FreezeAndDestroyCellByLightning_LogicProcess::DoOnExit() {
    core.PlaySound(BoardSound::clear);
    chip->RemoveState(ChipState::PROTECTED_FROM_HIT);
    chip->RemoveState(ChipState::FREEZED);
}
void FreezeAndDestroyCellByLightning_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::beam, .frames = DurationFrames(), .from = lightningPos, .to = cell.Pos, .delay = delay});
}

CreateBonusByLightning_LogicProcess::CreateBonusByLightning_LogicProcess(GameCore& core, Point lightningPos, Cell& cell, BonusType type,
                                                                         float remainTime)
    : LogicProcessTimedBase(core, 1.2f),
      lightningPos(lightningPos),
      cell(cell),
      chip(cell.Chip),
      spreadJam(core.JamManager.JamExists(lightningPos)) {
    // Each line bonus gets a random direction, whichever of the two types was requested.
    if (type == BonusType::LINE_H || type == BonusType::LINE_V)
        type = RandomUtils::GetBoolRandom(core.Random, 0.5f) ? BonusType::LINE_V : BonusType::LINE_H;
    Chip& bonus = LogicFactory::CreateBonusChip(core, cell.Pos, type);
    EnqueueSerialProcessToTheEnd(core.Make<ReplaceChipProcess_LogicProcess>(cell, bonus));
    EnqueueSerialProcessToTheEnd(core.Make<SetChipStateProcess>(bonus, ChipState::PROTECTED_FROM_HIT, remainTime, true));
    EnqueueSerialProcessToTheEnd(
        core.Make<HitCell_LogicProcess>(cell, HitReasons::FromJam(core, HitReasonType::LightningFtBonusAutoGenerateAutoHit, lightningPos)));
    chip->AddState(ChipState::FREEZED);
    chip->AddState(ChipState::PROTECTED_FROM_HIT);
}
void CreateBonusByLightning_LogicProcess::DoOnExit() {
    chip->RemoveState(ChipState::FREEZED);
    chip->RemoveState(ChipState::PROTECTED_FROM_HIT);
    if (spreadJam) core.Start<CreateJam_LogicProcess>(cell.Pos);
}
void CreateBonusByLightning_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::beam, .frames = DurationFrames(), .from = lightningPos, .to = cell.Pos, .makesBonus = true});
}

DestroyLightningChipModelLogicProcess::DestroyLightningChipModelLogicProcess(GameCore& core, ChipModelBase& model)
    : LogicProcessTimedBase(core, 1),
      model(model) {}
bool DestroyLightningChipModelLogicProcess::CheckPreconditions() {
    return !model.rootChip.Is(ChipState::FALLING) && !model.rootChip.Is(ChipState::BORNING);
}
void DestroyLightningChipModelLogicProcess::DoOnEnter() {
    core.LevelTasksProgress.OnChipModelDestroyed(*model.rootChip.TopModel);
    Match3EventManager::OnEvent({.kind = Match3Event::ChipModelDestroyed, .ChipModel = model.rootChip.TopModel});
    core.Start<DestroyChip_LogicProcess>(core.Grid.GetCell(model.rootChip.Pos));
}
void DestroyLightningChipModelLogicProcess::DoOnExit() {
    core.FallManager.FallFlag = true;
    core.MatchManager.RequestCheck();
}
void DestroyLightningChipModelLogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::destroyLayer, .chip = model.rootChip.number, .layer = model.number, .to = model.rootChip.Pos});
}
