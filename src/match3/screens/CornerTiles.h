#pragma once
#include "engine/draw/Image.h"
#include "match3/board/Point.h"

// Soft shapes over any set of cells: the board's frame, the shade of a lesson. Their look holds 4 × 4 tiles. One lies over each
// corner point where four cells meet, chosen by which of them belong: 1 above left, 2 above right, 4 below left, 8 below right.
class CornerTiles : public Drawable {
public:
    SpriteRef tiles;
    float step = 128, rim = 9;                  // in the picture: from one tile to the next; the margin round each
    FIELDS_ON(Drawable, tiles, step, rim)
    Rect Bounds() const override { return {}; } // the pointer goes through

protected:
    static int TileAt(const PointGrid<bool>& cells, Point corner);              // above left of this cell; 0: nothing to draw
    // A part of a tile, or all of it: measured from its upper left, which lies at `place`. The whole is 1 wide.
    void DrawTile(Painter& painter, int tile, Vec2 place, const Rect& part = {0, 0, 1, 1}) const;
};
