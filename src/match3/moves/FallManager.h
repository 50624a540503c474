#pragma once
#include <vector>
#include "match3/board/Grid.h"
#include "match3/board/LogicProcess.h"

class BoardHash;

// Moves pieces down into empty cells, straight, diagonally and through teleports, and lets new ones in. It works in passes: a
// frame has one only if FallFlag is set, and each pass moves a piece by at most one step.
class FallManager {
public:
    FallManager(GameCore& core, bool diagonalAllowed);

    bool FallFlag = true; // the next frame makes a pass
    void Update();
    // Whether pieces from a spawn cell could reach this cell in the last pass.
    bool IsCellReachable(Point pos) const { return reachable.Get(pos); }
    // Call it when a piece has landed in `cell`. It may change which diagonal the next piece tries first.
    void ProbeForFurtherFall(Cell& cell);
    int PassesMade() const { return passesMade; }
    void AddTo(BoardHash& hash) const;

private:
    struct CellData {
        Cell* cell;
        // The neighbours into which a piece can fall from here. A pointer to this cell itself means: no piece can fall that way.
        Cell *below, *downLeft, *downRight;
        const struct Teleport* teleport; // the teleport that begins in this cell
        const struct Teleport* arriving; // the teleport that ends in this cell
        Cell *above, *teleportOut, *arrivingFrom;
        bool isBorn;
    };
    const CellData& DataOf(const Cell& cell) const { return data[index[cell.Pos]]; }
    void RecalculateCellsReachableToBorns();
    void MarkReachable(const CellData& cell);
    bool IsWay(const Cell& from, const Cell& to) const;   // no wall is in the way
    bool CanTeleport(const Teleport& teleport) const;     // no walls at its ends, and teleports are working (see longestFall)
    bool CanFallStraightTo(const CellData& to) const;     // a piece can fall into `to` from above, now or later
    bool CanFall(const Cell& from, const Cell* to) const; // call it only if the piece in `from` can leave now
    bool TryTeleport(const CellData& from);
    void TryFall(const CellData& from);
    Cell* FindWay(const CellData& from);
    void TurnDiagonals() { diagonalRight ^= diagonalAllowed; }

    GameCore& core;
    const bool diagonalAllowed;
    std::vector<CellData> data; // all cells, from the bottom row up, each row from right to left
    PointGrid<size_t> index;
    PointGrid<bool> reachable;
    // One entry for each cell in `data`: true if its piece never falls. When an entry changes, `reachable` is calculated again.
    std::vector<char> blocked;
    int wallsVersion = -1, piecesVersion = -1, passesMade = 0;
    bool diagonalRight = false; // the last attempt tried right before left; the next one tries left first

    // Pieces in a ring of teleports that new pieces can't reach would fall forever. So teleports stop working if pieces have been
    // falling for this many frames without any other change on the board.
    static constexpr int longestFall = 1000;
    void LookForCircles();
    // teleportsRestFor: teleports don't work while PiecesVersion has this value.
    int fallVersion = -1, fallBegin = 0, lastPass = 0, teleportsRestFor = -1;
};

enum class FallReason { COMMON, TELEPORT };

// Moves a piece one step: a cell further down, or through a teleport. It is in the new cell immediately; the duration only sets the
// pace of the cascade.
class FallChip_LogicProcess : public LogicProcessTimedBase {
public:
    FallChip_LogicProcess(GameCore& core, Cell& from, Cell& to, FallReason reason);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    Cell &from, &to;
    Chip& chip;
    const FallReason reason;
    bool isSlow;
};

// Creates a new piece in a spawn cell.
class BornChip_LogicProcess : public LogicProcessTimedBase {
public:
    BornChip_LogicProcess(GameCore& core, Cell& cell) : LogicProcessTimedBase(core), cell(cell) {}
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    Cell& cell;
    Chip* chip = nullptr;
};
