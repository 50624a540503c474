#include "match3/moves/FallManager.h"
#include "match3/board/BoardHash.h"
#include "match3/board/BoardProcesses.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/Walls.h"

FallManager::FallManager(GameCore& core, bool diagonalAllowed)
    : core(core),
      diagonalAllowed(diagonalAllowed),
      index(core.Grid.Width, core.Grid.Height),
      reachable(core.Grid.Width, core.Grid.Height) {
    const Grid& grid = core.Grid;
    for (int y = grid.Height - 1; y >= 0; --y)
        for (int x = grid.Width - 1; x >= 0; --x) {
            Cell* cell = grid.GetCellSafe(x, y);
            if (!cell) continue;
            auto next = [&](Direction dir) { return grid.GetNeighbourCell(cell->Pos, dir); };
            auto target = [&](Direction dir) { // returns the cell itself if its piece can't fall in this direction
                Cell* to = next(dir);
                return to && (dir == Direction::DOWN || diagonalAllowed) ? to : cell;
            };
            auto* teleport = core.TeleportManager.GetTeleportByInPoint(cell->Pos);
            auto* arriving = core.TeleportManager.GetTeleportByOutPoint(cell->Pos);
            index[cell->Pos] = data.size();
            data.push_back({.cell = cell,
                            .below = target(Direction::DOWN),
                            .downLeft = target(Direction::DOWNLEFT),
                            .downRight = target(Direction::DOWNRIGHT),
                            .teleport = teleport,
                            .arriving = arriving,
                            .above = next(Direction::TOP),
                            .teleportOut = teleport ? grid.GetCellSafe(teleport->Out) : nullptr,
                            .arrivingFrom = arriving ? grid.GetCellSafe(arriving->In) : nullptr,
                            .isBorn = core.BornManager.IsBorn(cell->Pos)});
        }
    blocked.assign(data.size(), 0);
    RecalculateCellsReachableToBorns();
}

void FallManager::AddTo(BoardHash& hash) const { hash.Add(FallFlag), hash.Add(diagonalRight); }

void FallManager::Update() {
    if (!FallFlag) return;
    FallFlag = false;
    ++passesMade;
    RecalculateCellsReachableToBorns();
    LookForCircles();
    bool turns = false; // whether the order of the diagonals must be switched before the next fall
    for (auto& cell : data) {
        Chip* chip = cell.cell->Chip;
        if (!chip) {
            if (cell.isBorn && cell.cell->CanFallInMeNow()) core.Start<BornChip_LogicProcess>(*cell.cell);
            continue;
        }
        // std::min returns null if at least one of the three cells is empty.
        const bool hasWay = !std::min({cell.below->Chip, cell.downLeft->Chip, cell.downRight->Chip}) || cell.teleport;
        if (!hasWay) { // the usual case: the piece rests on others
            turns = !turns;
            if (chip->ContiniousFallsCount && !chip->Is(ChipState::FALLING)) chip->ContiniousFallsCount = 0;
            continue;
        }
        if (std::exchange(turns, false)) TurnDiagonals();
        if (!cell.teleport || !TryTeleport(cell)) TryFall(cell);
        if (cell.isBorn && cell.cell->CanFallInMeNow()) core.Start<BornChip_LogicProcess>(*cell.cell);
    }
    if (turns) TurnDiagonals();
}

// ---- paths

bool FallManager::IsWay(const Cell& from, const Cell& to) const {
    const WallManager& walls = core.WallManager;
    if (from.Pos.X == to.Pos.X) return !walls.HasWallBetweenCells(from.Pos, to.Pos);
    // A piece can fall diagonally past `beside` or past `below`. It is enough if one of these two ways has no wall.
    const Point beside(to.Pos.X, from.Pos.Y), below(from.Pos.X, to.Pos.Y);
    return !((walls.HasWallBetweenCells(from.Pos, beside) || walls.HasWallBetweenCells(beside, to.Pos)) &&
             (walls.HasWallBetweenCells(from.Pos, below) || walls.HasWallBetweenCells(below, to.Pos)));
}
void FallManager::LookForCircles() {
    const int frame = core.Frame();
    // It is still the same fall if the last pass was a short time ago and no piece has started or stopped blocking falls since then.
    const bool goesOn = fallVersion == core.PiecesVersion && frame - lastPass < 30;
    if (!goesOn) fallBegin = frame;
    if (frame - fallBegin > longestFall) teleportsRestFor = core.PiecesVersion;
    fallVersion = core.PiecesVersion;
    lastPass = frame;
}
bool FallManager::CanTeleport(const Teleport& teleport) const {
    return teleportsRestFor != core.PiecesVersion &&
           !core.WallManager.HasWallBetweenCells(teleport.Out, teleport.Out + Offset(Direction::TOP)) &&
           !core.WallManager.HasWallBetweenCells(teleport.In, teleport.In + Offset(Direction::DOWN));
}

void FallManager::RecalculateCellsReachableToBorns() {
    if (piecesVersion == core.PiecesVersion && wallsVersion == core.WallManager.Version()) return;
    piecesVersion = core.PiecesVersion;
    bool changed = wallsVersion != core.WallManager.Version();
    for (size_t i = 0; i < data.size(); ++i) {
        const Chip* chip = data[i].cell->Chip;
        const char isBlocked = chip && !chip->IsStaticFallable();
        changed |= blocked[i] != isBlocked;
        blocked[i] = isBlocked;
    }
    if (!changed) return; // only walls and pieces that never fall change what can be reached
    wallsVersion = core.WallManager.Version();
    reachable.Fill(false);
    for (Point born : core.BornManager.Borns()) {
        reachable[born] = true;
        if (Cell* cell = core.Grid.GetCellSafe(born)) MarkReachable(DataOf(*cell));
    }
}
void FallManager::MarkReachable(const CellData& from) {
    if (from.cell->Chip && !from.cell->Chip->IsStaticFallable()) return;
    for (Cell* to : {from.below, from.downLeft, from.downRight}) {
        if (reachable[to->Pos] || !IsWay(*from.cell, *to)) continue;
        reachable[to->Pos] = true;
        MarkReachable(DataOf(*to));
    }
    if (from.teleportOut && !reachable[from.teleportOut->Pos] && CanTeleport(*from.teleport)) {
        reachable[from.teleportOut->Pos] = true;
        MarkReachable(DataOf(*from.teleportOut));
    }
}

bool FallManager::CanFallStraightTo(const CellData& to) const {
    if (!to.above || core.WallManager.HasWallBetweenCells(to.above->Pos, to.cell->Pos)) return false;
    if (to.above->Chip) return to.above->Chip->IsStaticFallable();
    return DataOf(*to.above).isBorn || reachable[to.above->Pos];
}

bool FallManager::CanFall(const Cell& from, const Cell* to) const {
    if (!to->CanFallInMeNow()) return false;
    const CellData& target = DataOf(*to);
    if (from.Pos.X != to->Pos.X && CanFallStraightTo(target)) return false; // the target will be filled from above
    if (target.arrivingFrom && target.arrivingFrom->Chip && target.arrivingFrom->Chip->CanFallNow() && CanTeleport(*target.arriving))
        return false;
    return IsWay(from, *to);
}

// ---- steps

bool FallManager::TryTeleport(const CellData& from) {
    if (!from.cell->Chip->CanFallNow() || !from.teleportOut || !from.teleportOut->CanFallInMeNow() || !CanTeleport(*from.teleport))
        return false;
    core.Start<FallChip_LogicProcess>(*from.cell, *from.teleportOut, from.teleport->isFake ? FallReason::COMMON : FallReason::TELEPORT);
    return true;
}

Cell* FallManager::FindWay(const CellData& from) {
    const bool canLeave = from.cell->CanFallFromMeNow();
    if (canLeave && CanFall(*from.cell, from.below)) return from.below;
    if (!diagonalAllowed) return nullptr;
    // The right and the left diagonal take turns in being tried first. Each piece that can't fall straight down switches the
    // order, even a piece that never moves.
    const bool rightFirst = !diagonalRight;
    TurnDiagonals();
    if (!canLeave) return nullptr;
    for (Cell* to : {rightFirst ? from.downRight : from.downLeft, rightFirst ? from.downLeft : from.downRight})
        if (CanFall(*from.cell, to)) return to;
    return nullptr;
}
void FallManager::ProbeForFurtherFall(Cell& cell) { FindWay(DataOf(cell)); }

void FallManager::TryFall(const CellData& from) {
    Chip& chip = *from.cell->Chip;
    Cell* to = FindWay(from);
    if (!to) {
        if (!chip.Is(ChipState::FALLING)) chip.ContiniousFallsCount = 0;
        return;
    }
    core.Start<FallChip_LogicProcess>(*from.cell, *to, FallReason::COMMON);
    // The pieces of a column start one after another.
    if (Constants::NeedDelayedFallForEachChip && chip.ContiniousFallsCount == 1)
        core.Start<SetCellStateProcess>(*from.cell, nullptr, CellState::LOCK_FROM_FALL_IN_ME, Constants::NewFallDelay);
}

// Most processes of a move are falls by one cell, so their durations are converted only once.
static int FramesToFall(bool isSlow) {
    static const int slow = FrameManager::TimeToFrames(Constants::NewFallTiming);
    static const int fast = FrameManager::TimeToFrames(Constants::SecondFallTiming);
    return isSlow ? slow : fast;
}

FallChip_LogicProcess::FallChip_LogicProcess(GameCore& core, Cell& from, Cell& to, FallReason reason)
    : LogicProcessTimedBase(core),
      from(from),
      to(to),
      chip(*from.Chip),
      reason(reason) {
    isSlow = ++chip.ContiniousFallsCount == 1 || to.HasSlowFallFromMeNow;
    if (const int rows = to.Pos.Y - from.Pos.Y; to.Pos.X == from.Pos.X && rows >= 2) {
        isSlow = false;
        SetTimer(Constants::NewFallTiming + static_cast<float>(rows - 1) * Constants::SecondFallTiming);
    } else if (reason == FallReason::TELEPORT) {
        SetTimer(isSlow ? 0.169f : 0.065f);
    } else {
        SetTimerFrames(FramesToFall(isSlow));
    }
}
void FallChip_LogicProcess::DoOnEnter() {
    to.Chip = &chip;
    from.Chip = nullptr;
    chip.Pos = to.Pos;
    chip.AddState(ChipState::FALLING);
    from.HasSlowFallFromMeNow = isSlow;
}
void FallChip_LogicProcess::DoOnExit() {
    core.PlaySound(BoardSound::gemDrop);
    chip.RemoveState(ChipState::FALLING);
    chip.OnChangedPosition();
    from.HasSlowFallFromMeNow = false;
    core.FallManager.FallFlag = true;
    core.MatchManager.RequestCheckWhenLanded(chip);
    core.FallManager.ProbeForFurtherFall(to);
}
void FallChip_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = reason == FallReason::TELEPORT ? Visual::Kind::teleport : Visual::Kind::fall,
                .frames = DurationFrames(),
                .chip = chip.number,
                .from = from.Pos,
                .to = to.Pos,
                .isSlow = isSlow});
}

void BornChip_LogicProcess::DoOnEnter() {
    const Cell* below = core.Grid.GetNeighbourCell(cell.Pos, Direction::DOWN);
    const bool isSlow =
        Constants::BornWithDelay || (below && below->Chip && below->Chip->Is(ChipState::FALLING) && below->Chip->ContiniousFallsCount == 1);
    SetTimerFrames(FramesToFall(isSlow));
    core.ChipGeneratorManager.GenerateChip(cell, core.ChipGeneratorManager.GenerateRandomChipData_OnRuntime());
    chip = cell.Chip;
    chip->AddState(ChipState::BORNING);
    chip->AddState(ChipState::PROTECTED_FROM_HIT);
    core.ChipGeneratorManager.SetNeedUpdateFlag();
}
void BornChip_LogicProcess::DoOnExit() {
    chip->RemoveState(ChipState::BORNING);
    chip->RemoveState(ChipState::PROTECTED_FROM_HIT);
    chip->ContiniousFallsCount = 1;
    core.FallManager.FallFlag = true;
    core.MatchManager.RequestCheckWhenLanded(*chip);
}
void BornChip_LogicProcess::Show(BoardViews& views) const {
    views.Show({.kind = Visual::Kind::born, .frames = DurationFrames(), .chip = chip->number, .to = cell.Pos});
}
