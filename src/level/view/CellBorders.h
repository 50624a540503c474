#pragma once
#include "level/view/CornerTiles.h"
#include "level/view/ResourceManager.h"

// The piece of the board's frame that fits an empty position beside the board. `img` is its number, "01" to "13".
struct CellBorderImgInfo {
    std::string img;
    int rotation = 0; // degrees clockwise; 0 or negative for a mirrored piece
    bool mirror = false;
    friend bool operator==(const CellBorderImgInfo&, const CellBorderImgInfo&) = default;
};

// Draws the frame over one position. Each tile of the frame is centred on a corner where four positions meet, so this object
// draws one quarter of each of the four tiles at its corners. Tiles are never rotated, because the light that is painted on them
// would rotate too.
class CellBorder : public CornerTiles {
public:
    void SetPlace(const PointGrid<bool>& isBoard, Point pos);
    void Draw(Painter& painter) override;

private:
    std::array<int, 4> corners{}; // the tiles at the corners: above left, above right, below left, below right
};

// Draws the frame of a board of any shape. Each cell, and each empty position that touches the board, gets its own CellBorder.
class CellBorderManager {
public:
    CellBorderManager(ResourceManager& resources, Transform& board) : resources(resources), board(board) {}
    void CreateBorders(const PointGrid<bool>& isBoard); // isBoard: true for cells and water
    static std::optional<CellBorderImgInfo> FindMatching(const PointGrid<bool>& isBoard, Point empty);

private:
    void CreateVisualCellBorder(const PointGrid<bool>& isBoard, Point pos, const std::string& name);
    ResourceManager& resources;
    Transform& board;
};
