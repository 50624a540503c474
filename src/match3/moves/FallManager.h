#pragma once
#include <vector>
#include "match3/board/Grid.h"
#include "match3/board/LogicProcess.h"

class BoardHash;

// Moves pieces down into empty cells, straight, diagonally and through teleports, and lets new ones in. It works in passes: one
// runs in a frame only when somebody asked for it, and moves each piece at most one cell.
class FallManager {
public:
    FallManager(GameCore& core, bool diagonalAllowed);

    bool FallFlag = true;                                   // a pass is due
    void Update();
    bool IsCellReachable(Point pos) const { return reachable.Get(pos); }       // from a spawn cell, at the last pass
    void ProbeForFurtherFall(Cell& cell);                   // of a piece that has just landed: turns the diagonals' order
    int PassesMade() const { return passesMade; }
    void AddTo(BoardHash& hash) const;

private:
    struct CellData {
        Cell* cell;
        Cell *below, *downLeft, *downRight;                 // where its piece can go; itself: no cell, or no diagonals
        const struct Teleport* teleport;                    // that begins here
        const struct Teleport* arriving;                    // that ends here
        Cell *above, *teleportOut, *arrivingFrom;
        bool isBorn;
    };
    const CellData& DataOf(const Cell& cell) const { return data[index[cell.Pos]]; }
    void RecalculateCellsReachableToBorns();
    void MarkReachable(const CellData& cell);
    bool IsWay(const Cell& from, const Cell& to) const;     // no walls on it
    bool CanTeleport(const Teleport& teleport) const;       // no walls at its ends
    bool CanFallStraightTo(const CellData& to) const;       // from above, now or later
    bool CanFall(const Cell& from, const Cell* to) const;   // from can give its piece away now
    bool TryTeleport(const CellData& from);
    void TryFall(const CellData& from);
    Cell* FindWay(const CellData& from);
    void TurnDiagonals() { diagonalRight ^= diagonalAllowed; }

    GameCore& core;
    const bool diagonalAllowed;
    std::vector<CellData> data;                             // from the bottom row up, right to left
    PointGrid<size_t> index;
    PointGrid<bool> reachable;
    std::vector<char> blocked;                              // cells with pieces that never fall, as they stood at the last flood
    int wallsVersion = -1, piecesVersion = -1, passesMade = 0;
    bool diagonalRight = false;                             // the next try begins with the right

    // A ring of teleports that new pieces can't reach would keep what is left in it falling for ever.
    static constexpr int longestFall = 1000;                // frames without any other change
    void LookForCircles();
    int fallVersion = -1, fallBegin = 0, lastPass = 0, teleportsRestFor = -1;     // the pieces' version for which they do
};

enum class FallReason { COMMON, TELEPORT };

// One cell further down. The piece is there at once; the time it takes paces the cascade.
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

// A new piece in a spawn cell.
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
