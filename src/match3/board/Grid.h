#pragma once
#include <vector>
#include "match3/board/Cell.h"

class LevelStructure;

// The board: a rectangle of cells with holes. Loops over the whole board go column by column from the left, and each column from
// the top; code that draws random numbers in such a loop relies on this order.
class Grid {
public:
    Grid(GameCore& core, const LevelStructure& level);

    const int Width, Height;
    IntRect Bounds;          // the rectangle around all cells
    IntRect BoundsWithWater; // the rectangle around everything that has the board's frame around it

    bool IsInGridBounds(int x, int y) const { return x >= 0 && x < Width && y >= 0 && y < Height; }
    bool CellExists(int x, int y) const { return GetCellSafe(x, y) != nullptr; }
    Cell* GetCellSafe(int x, int y) const { return IsInGridBounds(x, y) ? byPlace[static_cast<size_t>(x * Height + y)] : nullptr; }
    Cell* GetCellSafe(Point p) const { return GetCellSafe(p.X, p.Y); }
    Cell& GetCell(Point p) const; // throws if there is no cell at p
    Cell* GetNeighbourCell(Point p, Direction dir) const { return GetCellSafe(p + Offset(dir)); }

    const std::vector<Cell*>& GetAllExistingCells() const { return cells; }
    std::vector<Cell*> GetCellsOfY(int y) const;
    std::vector<Cell*> GetCellsOfX(int x) const;
    // `width` and `height` count the cells on each side of the centre: 1, 1 means 3 × 3 cells.
    std::vector<Cell*> GetCellsInRectOfCenter(Point pos, int width, int height) const;
    std::vector<Cell*> GetCellsInRadius(Point center, float radius) const;
    std::vector<Cell*> GetAllBonusCells() const;
    // A random cell with a piece that isn't a fox or a bird; null if there is none.
    Cell* GetRandomCellForChipSwap() const;

    template<class Visitor> void ForeachExistingChip(Visitor&& visit) const {
        for (Cell* cell : cells)
            if (cell->Chip) visit(*cell->Chip);
    }
    template<class Predicate> Chip* GetChipByFunc(Predicate&& test) const {
        for (Cell* cell : cells)
            if (cell->Chip && test(*cell->Chip)) return cell->Chip;
        return nullptr;
    }
    template<class Predicate> std::vector<Chip*> GetChipsByFunc(Predicate&& test) const {
        std::vector<Chip*> found;
        ForeachExistingChip([&](Chip& chip) {
            if (test(chip)) found.push_back(&chip);
        });
        return found;
    }
    template<class Predicate> int CountChipsByFunc(Predicate&& test) const {
        int count = 0;
        ForeachExistingChip([&](Chip& chip) { count += test(chip); });
        return count;
    }
    int CountLayers(LayerKind kind) const {
        return CountChipsByFunc([kind](const Chip& chip) { return chip.Has(kind); });
    }

    // The neighbours left, right, above and below that have a piece and no wall in between. `toPos` is the direction from the
    // neighbour to pos.
    struct Neighbour {
        Chip* chip;
        Direction toPos;
    };
    std::vector<Neighbour> GetAvailableNeighbours(Point pos) const;

private:
    GameCore& core;
    std::vector<Cell*> byPlace, cells;
};
