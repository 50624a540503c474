#include "match3/moves/InputManager.h"
#include "engine/Clock.h"
#include "match3/board/BoardHash.h"
#include "match3/mechanics/Walls.h"
#include "match3/mechanics/WaterManager.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/Match3CheatHelper.h"
#include "match3/moves/Swap.h"
#include "match3/pieces/Layers.h"

bool InputManager::IsInputAllowed() const {
    return IsActive && !isSwapping && core.TurnsManager.turns >= 1 && !core.LevelTasksProgress.IsComplete();
}
void InputManager::AddTo(BoardHash& hash) const {
    hash.Add(IsActive);
    hash.Add(isSwapping);
    hash.Add(mode);
    for (Point p : {selectedChip, handPos}) {
        hash.Add(p.X);
        hash.Add(p.Y);
    }
}

// During a swap, and whenever the board comes to rest, it accepts no input for a moment. Presses and releases then wait until it does, but
// not longer than this, in seconds.
static constexpr double longestWait = 0.5;
void InputManager::Update() {
    const BoardPointer pointer = core.Context.screens->Pointer();
    if (pointer.offBoard.IsNaN() && pointer.cell.IsNaN()) { // no finger is down; a cancelled touch never sets wentUp
        if (waiting.empty()) tapDown = swapDown = Point::NaN();
        else if (waiting.back().first.wentDown) waiting.pop_back();
    }
    const char key = mode == Mode::Common && IsInputAllowed() && !pointer.isOverUi ? core.Context.screens->DeveloperKey() : 0;
    if (key && core.Context.player->IsAdmin()) HandleDeveloperKey(key, pointer);
    const double now = Clock::Time();
    waiting.emplace_back(pointer, now);
    for (auto& [then, time] : std::exchange(waiting, {})) {
        const bool isChange = then.wentDown || then.wentUp;
        if (mode == Mode::Common && (!IsActive || isSwapping)) {
            if (isChange) waiting.emplace_back(then, time);
        } else if (IsInputAllowed() && now - time < longestWait && (!then.isOverUi || HasLeftOverOpenCell(then))) {
            Detect(then, time);
        } else if (isChange) {
            tapDown = swapDown = Point::NaN(); // forgets where the finger went down
        }
    }
}
void InputManager::Detect(const BoardPointer& pointer, double time) {
    if (mode == Mode::Common) DetectDoubleClick(pointer, time);
    DetectSingleClick(pointer);
    if (mode != Mode::SimpleTrick) DetectSwap(pointer);
}

void InputManager::SetMode(Mode newMode) {
    if (mode == Mode::Common) core.Start<SetSelectedChip_LogicProcess>(Point::NaN());
    mode = newMode;
    static constexpr const char* names[] = {"Common", "UseSimpleTrick", "UseHandTrick1", "UseHandTrick2"};
    EngineLog::Write(LogLevel::info, "", std::string("New input state: InputState") + names[static_cast<int>(mode)]);
    waiting.clear();
    tapDown = swapDown = doubleDown = Point::NaN(); // cancels a gesture in progress
    doubleDownTime = 0;
}
void InputManager::SetInputStateUseHandTrick2(Point pos, BooleanSides sides) {
    SetMode(Mode::Hand2);
    handPos = pos;
    core.Show({.kind = Visual::Kind::aimHand, .to = pos, .arrows = sides});
}

// ---- gestures

void InputManager::DetectSingleClick(const BoardPointer& pointer) {
    if (pointer.wentDown) {
        tapDown = core.Grid.IsInGridBounds(pointer.cell.X, pointer.cell.Y) ? pointer.cell : Point::NaN();
    } else if (pointer.wentUp) {
        const Point down = std::exchange(tapDown, Point::NaN());
        if (!down.IsNaN() && pointer.cell == down) OnSingleClick(down);
    }
}
// In a slow frame, a quick finger may already be several cells away, in the next row, or lifted. This returns the first cell on
// its way, in the direction in which it has moved further. If it has moved by as many cells in both directions, the pixels decide.
Point InputManager::NextOnTheWay(const BoardPointer& pointer) const {
    const Point to = pointer.cell.IsNaN() ? pointer.offBoard : pointer.cell;
    if (to.IsNaN()) return to;
    const int x = to.X - swapDown.X, y = to.Y - swapDown.Y;
    const Vec2 way = pointer.position - swapDownPosition;
    const float further = std::abs(x) == std::abs(y) ? std::abs(way.x) - std::abs(way.y) : static_cast<float>(std::abs(x) - std::abs(y));
    if (further == 0) return to;
    return swapDown + (further > 0 ? Point(std::clamp(x, -1, 1), 0) : Point(0, std::clamp(y, -1, 1)));
}
// When the drag is detected, the finger may already be over a panel beside the board, or over the dark overlay of a tutorial,
// which covers all cells except those of the move. The swap still counts if the first cell on the finger's way isn't covered.
bool InputManager::HasLeftOverOpenCell(const BoardPointer& pointer) const {
    return !pointer.wentDown && swapDown.X >= 0 && !core.Context.screens->IsUnderUi(NextOnTheWay(pointer));
}
void InputManager::DetectSwap(const BoardPointer& pointer) {
    if (pointer.wentDown) {
        swapDown = pointer.cell;
        swapDownPosition = pointer.position;
    } else if (swapDown.X >= 0 && pointer.cell != swapDown) { // only one swap for each drag
        const Point next = NextOnTheWay(pointer), down = std::exchange(swapDown, Point::NaN());
        const bool isBeside = pointer.cell.IsNaN() && !core.Grid.GetCellSafe(next);
        OnSwap(down, isBeside ? Point::NaN() : next, isBeside ? pointer.offBoard : Point::NaN());
    } else if (pointer.wentUp) swapDown = Point::NaN();
}
void InputManager::DetectDoubleClick(const BoardPointer& pointer, double now) {
    if (!pointer.wentDown) return;
    if (now - doubleDownTime < static_cast<double>(Constants::DoubleClickMaxDelay) && pointer.cell == doubleDown && !doubleDown.IsNaN()) {
        const Point down = std::exchange(doubleDown, Point::NaN());
        doubleDownTime = 0;
        OnDoubleClick(down);
    } else {
        doubleDown = pointer.cell;
        doubleDownTime = now;
    }
}

// ---- the effects of gestures

CheckSwapResult InputManager::CheckSwap(Point pos1, Point pos2) const {
    if (pos1 == pos2 || Point::Distance(pos1, pos2) > 1) return CheckSwapResult::NOT_NEAR;
    const Cell *cell1 = core.Grid.GetCellSafe(pos1), *cell2 = core.Grid.GetCellSafe(pos2);
    if (!cell2) return CheckSwapResult::NO_CELL;
    if (cell2->Chip && !cell2->Chip->CanSwapNow()) return CheckSwapResult::CANT_SWAP_NOW;
    if (!cell1) return CheckSwapResult::NO_CELL;
    if (!cell1->Chip) return CheckSwapResult::NO_CHIP;
    if (!cell1->Chip->CanSwapNow()) return CheckSwapResult::CANT_SWAP_NOW;
    return core.WallManager.HasWallBetweenCells(pos1, pos2) ? CheckSwapResult::WALL_BETWEEN_EXISTS : CheckSwapResult::CAN_SWAP;
}

void InputManager::OnSingleClick(Point pos) {
    if (mode == Mode::SimpleTrick) return core.TrickManager.UseSimpleTrick(trickId, pos);
    if (mode == Mode::Hand1) return core.TrickManager.TrickHand_OnFirstClick(pos);
    if (mode == Mode::Hand2) return core.TrickManager.TrickHand_OnSecondClick(handPos, pos);
    if (selectedChip.IsNaN()) return SelectChip(pos);
    const CheckSwapResult result = CheckSwap(selectedChip, pos);
    if (result == CheckSwapResult::CAN_SWAP) {
        DoSwap(selectedChip, pos);
        core.Start<SetSelectedChip_LogicProcess>(Point::NaN());
    } else if (result == CheckSwapResult::NOT_NEAR || result == CheckSwapResult::WALL_BETWEEN_EXISTS) {
        core.Start<SetSelectedChip_LogicProcess>(Point::NaN());
        SelectChip(pos);
    }
}
void InputManager::SelectChip(Point pos) {
    const Cell* cell = core.Grid.GetCellSafe(pos);
    const Chip* chip = cell ? cell->Chip : nullptr;
    if (chip && chip->CanSwapNow()) core.Start<SetSelectedChip_LogicProcess>(pos);
    if (chip && (chip->TopIs(LayerKind::BIRD) || chip->TopIs(LayerKind::HOURGLASS)))
        core.Show({.kind = Visual::Kind::squash, .chip = chip->number});
    if (core.WaterManager.WaterExists(pos)) core.Start<WaterWave_LogicProcess>(pos);
    Match3EventManager::OnEvent({.kind = Match3Event::TutorSingleClick});
}

void InputManager::OnSwap(Point pos1, Point pos2, Point direction) {
    if (mode == Mode::SimpleTrick) return;
    if (mode == Mode::Hand1 || (mode == Mode::Hand2 && (pos1 == handPos || pos2 == handPos)))
        return core.TrickManager.TrickHand_OnSwap(pos1, pos2);
    if (mode == Mode::Hand2) return;
    switch (CheckSwap(pos1, pos2)) {
    case CheckSwapResult::CAN_SWAP: DoSwap(pos1, pos2); break;
    case CheckSwapResult::NOT_NEAR:
        if (!direction.IsNaN()) DoBounceAnimation(pos1, direction);
        break;
    case CheckSwapResult::NO_CHIP: break;
    default: DoBounceAnimation(pos1, pos2);
    }
    core.Start<SetSelectedChip_LogicProcess>(Point::NaN());
}
void InputManager::DoSwap(Point pos1, Point pos2) {
    core.DoSwap(core.Grid.GetCell(pos1), core.Grid.GetCell(pos2), SwapReason::PLAYER);
    Match3EventManager::OnEvent({.kind = Match3Event::TutorSwitchWaitingForStable});
}
void InputManager::DoBounceAnimation(Point pos1, Point target) {
    Cell* cell = core.Grid.GetCellSafe(pos1);
    const Chip* chip = cell ? cell->Chip : nullptr;
    const bool bounces = chip && (chip->TopIs(LayerKind::COLOR) || chip->TopIs(LayerKind::BIRDMOVE) || chip->TopIs(LayerKind::FOXMOVE) ||
                                  chip->TopIs(LayerKind::HOURGLASS) || chip->IsBonus());
    if (bounces && !chip->HasAnyBlocker() && chip->CanSwapNow()) core.DoBounceAnimation(*cell, target);
    Match3EventManager::OnEvent({.kind = Match3Event::TutorSwitchInstantly});
}

void InputManager::OnDoubleClick(Point pos) {
    if (mode != Mode::Common) return;
    core.Start<SetSelectedChip_LogicProcess>(Point::NaN());
    Cell* cell = core.Grid.GetCellSafe(pos);
    if (!cell || !cell->Chip || !cell->Chip->TopIsBonus() || !cell->Chip->CanBeHittedNow()) return;
    if (!core.DoubleClick(*cell)) return;
    Match3EventManager::OnEvent({.kind = Match3Event::TutorDoubleClick});
}

// 1 to 7: a plain piece of that colour in the selected cell; h v b p l (1 to 5 on the keypad): a bonus; z: reshuffle; space: look
// for matches; +: clear the board, except for the cell under the pointer.
void InputManager::HandleDeveloperKey(char key, const BoardPointer& pointer) {
    Match3CheatHelper cheats(core);
    if (key >= '1' && key <= '7') cheats.CheatCreateChip(static_cast<ChipColor>(key - '1'), selectedChip);
    else if (key == 'h') cheats.CheatCreateBonusLineH(selectedChip);
    else if (key == 'v') cheats.CheatCreateBonusLineV(selectedChip);
    else if (key == 'b') cheats.CheatCreateBonusBomb(selectedChip);
    else if (key == 'p') cheats.CheatCreateBonusPlane(selectedChip);
    else if (key == 'l') cheats.CheatCreateBonusLightning(selectedChip);
    else if (key == 'z') cheats.CheatReshuffle();
    else if (key == ' ') {
        core.MatchManager.RequestCheck();
        cheats.Settle();
    } else if (key == '+') {
        for (auto* cell : core.Grid.GetAllExistingCells())
            if (cell->Pos != pointer.cell) core.Start<DestroyChip_LogicProcess>(*cell);
        cheats.Settle();
    }
}
