#include "match3/board/Grid.h"
#include <cmath>
#include "foundation/Random.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/Walls.h"

Grid::Grid(GameCore& core, const LevelStructure& level) : Width(level.GetWidth()), Height(level.GetHeight()), core(core) {
    byPlace.resize(static_cast<size_t>(Width * Height));
    Bounds = BoundsWithWater = {Width - 1, 0, Height - 1, 0};
    auto extend = [](IntRect& rect, int x, int y) {
        rect = {std::min(rect.minX, x), std::max(rect.maxX, x), std::min(rect.minY, y), std::max(rect.maxY, y)};
    };
    for (int x = 0; x < Width; ++x)
        for (int y = 0; y < Height; ++y) {
            const bool isWater = level.GetTunerWater(x, y), isCell = level.GetFieldValue(x, y) && !isWater;
            if (isCell || isWater) extend(BoundsWithWater, x, y);
            if (!isCell) continue;
            Cell& cell = core.Memory.Make<Cell>(Point(x, y));
            byPlace[static_cast<size_t>(x * Height + y)] = &cell;
            cells.push_back(&cell);
            extend(Bounds, x, y);
        }
}

Cell& Grid::GetCell(Point p) const {
    if (p.X < 0 || p.X >= Width) throw OutOfRangeError("CELL out of range X: " + std::to_string(p.X));
    if (p.Y < 0 || p.Y >= Height) throw OutOfRangeError("CELL out of range Y: " + std::to_string(p.Y));
    if (Cell* cell = GetCellSafe(p)) return *cell;
    throw NullReferenceError("No cell at" + p.ToString());
}

std::vector<Cell*> Grid::GetCellsOfY(int y) const {
    std::vector<Cell*> found;
    for (int x = 0; x < Width; ++x)
        if (Cell* cell = GetCellSafe(x, y)) found.push_back(cell);
    return found;
}
std::vector<Cell*> Grid::GetCellsOfX(int x) const {
    std::vector<Cell*> found;
    for (int y = 0; y < Height; ++y)
        if (Cell* cell = GetCellSafe(x, y)) found.push_back(cell);
    return found;
}
std::vector<Cell*> Grid::GetCellsInRectOfCenter(Point pos, int width, int height) const {
    std::vector<Cell*> found;
    for (int x = pos.X - width; x <= pos.X + width; ++x)
        for (int y = pos.Y - height; y <= pos.Y + height; ++y)
            if (Cell* cell = GetCellSafe(x, y)) found.push_back(cell);
    return found;
}
std::vector<Cell*> Grid::GetCellsInRadius(Point center, float radius) const {
    const int reach = static_cast<int>(std::ceil(radius));
    std::vector<Cell*> found = GetCellsInRectOfCenter(center, reach, reach);
    std::erase_if(found, [&](Cell* cell) { return Point::Distance(cell->Pos, center) > radius; });
    return found;
}
std::vector<Cell*> Grid::GetAllBonusCells() const {
    std::vector<Cell*> found;
    for (Cell* cell : cells)
        if (cell->Chip && cell->Chip->IsBonus()) found.push_back(cell);
    return found;
}
Cell* Grid::GetRandomCellForChipSwap() const {
    std::vector<Cell*> found;
    for (Cell* cell : cells)
        if (cell->Chip && !cell->Chip->CanBeTaskTarget()) found.push_back(cell);
    RandomUtils::Shuffle(found, core.Random);
    return found.empty() ? nullptr : found[0];
}

std::vector<Grid::Neighbour> Grid::GetAvailableNeighbours(Point pos) const {
    std::vector<Neighbour> found;
    auto add = [&](Direction to, Direction back) {
        Cell* cell = GetNeighbourCell(pos, to);
        if (cell && cell->Chip && !core.WallManager.HasWallBetweenCells(pos, cell->Pos)) found.push_back({cell->Chip, back});
    };
    add(Direction::LEFT, Direction::RIGHT);
    add(Direction::RIGHT, Direction::LEFT);
    add(Direction::TOP, Direction::DOWN);
    add(Direction::DOWN, Direction::TOP);
    return found;
}
