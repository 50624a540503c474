#include "match3/moves/BonusCreation.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/JamManager.h"
#include "match3/moves/HitCell.h"
#include "match3/pieces/Layers.h"
#include "match3/pieces/LogicFactory.h"

static std::span<Cell* const> CellsOf(GameCore& core, const MatchInfo& match) {
    std::vector<Cell*> cells;
    for (Point p : match.Points) cells.push_back(&core.Grid.GetCell(p));
    return core.Memory.Keep(cells);
}

HandleMatch3_LogicProcess::HandleMatch3_LogicProcess(GameCore& core, const MatchInfo& match)
    : ImmidiateProcessBase(core),
      cells(CellsOf(core, match)) {}
void HandleMatch3_LogicProcess::DoOnEnter() {
    const bool needJam = core.JamManager.CanCurrentMatchMakeSpeadJam(cells);
    std::vector<const HitReason*> reasons; // all reasons are created before the first hit changes the board
    for (auto* cell : cells) reasons.push_back(&HitReasons::Match(core, HitReasonType::Match3, cell->Pos, needJam, cells));
    for (size_t i = 0; i < cells.size(); ++i) core.Start<HitCell_LogicProcess>(*cells[i], *reasons[i]);
}
void HandleMatch3_LogicProcess::DoOnExit() { core.FallManager.FallFlag = true; }

struct BonusOfMatch {
    HitReasonType hit;
    BonusType bonus; // for an arrow, LINE_H; DoOnEnter can change it to LINE_V
};
static BonusOfMatch BonusOf(MatchType type) {
    switch (type) {
    case MatchType::Match4: return {HitReasonType::Match4l, BonusType::LINE_H};
    case MatchType::Match2x2: return {HitReasonType::Match2x2, BonusType::PLANE};
    case MatchType::Match5Cross: return {HitReasonType::MatchCross, BonusType::BOMB};
    case MatchType::Match5line: return {HitReasonType::Match5l, BonusType::LIGHTNING};
    default: return {HitReasonType::Match5l, BonusType::BIG_BOMB};
    }
}

HandleMatchGenerateBonusLogicProcess::HandleMatchGenerateBonusLogicProcess(GameCore& core, const MatchInfo& match)
    : LogicProcessTimedBase(core, 0.33f),
      type(match.Type),
      mainPoint(match.MainPoint),
      cells(CellsOf(core, match)) {
    for (auto* cell : cells)
        if (core.Context.views && cell->Chip && !cell->Chip->Has(LayerKind::BLOCK)) flying.push_back(cell->Chip->number);
}

Cell* HandleMatchGenerateBonusLogicProcess::GetPointToGenerateBonus() const {
    auto canTake = [](const Cell* cell) { return cell && cell->Chip && cell->Chip->CanGenerateBonusByMatchInMe(); };
    if (Cell* main = core.Grid.GetCellSafe(mainPoint); canTake(main)) return main;
    auto other = std::ranges::find_if(cells, canTake);
    return other == cells.end() ? nullptr : *other;
}

void HandleMatchGenerateBonusLogicProcess::DoOnEnter() {
    mainCell = GetPointToGenerateBonus();
    const bool needJam = core.JamManager.CanCurrentMatchMakeSpeadJam(cells);
    BonusOfMatch made = BonusOf(type);
    std::vector<const HitReason*> reasons;
    for (auto* cell : cells) {
        cell->AddState(CellState::LOCK_FROM_FALL_IN_ME);
        reasons.push_back(&HitReasons::Match(core, made.hit, cell->Pos, needJam, cells, true, mainCell));
    }
    for (size_t i = 0; i < cells.size(); ++i) core.Start<HitCell_LogicProcess>(*cells[i], *reasons[i]);
    if (!mainCell) return;

    // Four in a column make an arrow that clears a row, and vice versa.
    if (made.bonus == BonusType::LINE_H && cells[0]->Pos.X != cells[1]->Pos.X) made.bonus = BonusType::LINE_V;
    bonus = &LogicFactory::CreateBonusChip(core, mainCell->Pos, made.bonus);
    mainCell->Chip = bonus;
    bonus->AddState(ChipState::PROTECTED_FROM_HIT);
    bonus->AddState(ChipState::BORNING);
    mainCell->AddState(CellState::LOCK_FROM_FALL_FROM_ME);
    Match3EventManager::OnEvent({.kind = Match3Event::BonusCreated, .ChipModel = bonus->TopModel});
}
void HandleMatchGenerateBonusLogicProcess::DoOnExit() {
    for (auto* cell : cells) cell->RemoveState(CellState::LOCK_FROM_FALL_IN_ME);
    if (bonus) {
        bonus->RemoveState(ChipState::PROTECTED_FROM_HIT);
        bonus->RemoveState(ChipState::BORNING);
        mainCell->RemoveState(CellState::LOCK_FROM_FALL_FROM_ME);
    }
    core.FallManager.FallFlag = true;
    core.MatchManager.RequestCheck();
}
void HandleMatchGenerateBonusLogicProcess::Show(BoardViews& views) const {
    if (!bonus) return;
    Visual merge{.kind = Visual::Kind::merge, .frames = 6, .to = mainCell->Pos};
    merge.pieces = flying;
    for (auto* cell : cells) merge.cells.push_back(cell->Pos);
    views.Show(merge);
}
