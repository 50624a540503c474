#pragma once
#include "engine/draw/Image.h"
#include "match3/board/Point.h"

// Draws soft shapes over any set of cells: the board's frame, the shade of a lesson. Its look holds 4 × 4 tiles; one lies
// over each corner point where four cells meet, chosen by which of them belong: 1 above left, 2 above right, 4 below left,
// 8 below right. On a canvas a cell is 110 pixels wide, in the world 1; the place of cell (0, 0) is the object's own.
class CornerTiles : public Drawable {
public:
    SpriteRef tiles;
    float step = 128, rim = 9;                  // of a tile on the look: its distance to the next, and what continues it
    FIELDS_ON(Drawable, tiles, step, rim)

    void SetCells(PointGrid<bool> newCells) { cells = std::move(newCells); }
    void Draw(Painter& painter) override;
    Rect Bounds() const override { return {}; } // the pointer goes through

protected:
    PointGrid<bool> cells;
};
