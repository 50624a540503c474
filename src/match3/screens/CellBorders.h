#pragma once
#include "match3/screens/CornerTiles.h"
#include "match3/screens/ResourceManager.h"

// The piece of the board's outline that fits an empty place: "01" to "13", turned clockwise, and perhaps mirrored, which turns
// it the other way.
struct CellBorderImgInfo {
    std::string img;
    int rotation = 0;                           // degrees
    bool mirror = false;
    friend bool operator==(const CellBorderImgInfo&, const CellBorderImgInfo&) = default;
};

// What the frame shows over one place: the four quarters that the tiles at its corners lay there. A turned picture would turn
// its light too; these never turn.
class CellBorder : public CornerTiles {
public:
    void SetPlace(const PointGrid<bool>& isBoard, Point pos);
    void Draw(Painter& painter) override;

private:
    std::array<int, 4> corners{};               // their tiles: above left, above right, below left, below right
};

// Draws the frame of a board of any shape: a piece on each empty place that touches the board, and each cell's share under it.
class CellBorderManager {
public:
    CellBorderManager(ResourceManager& resources, Transform& board) : resources(resources), board(board) {}
    void CreateBorders(const PointGrid<bool>& isBoard);         // cells and water
    static std::optional<CellBorderImgInfo> FindMatching(const PointGrid<bool>& isBoard, Point empty);

private:
    void CreateVisualCellBorder(const PointGrid<bool>& isBoard, Point pos, const std::string& name);
    ResourceManager& resources;
    Transform& board;
};
