#pragma once
#include "engine/draw/Image.h"
#include "match3/board/Point.h"

// Draws soft shapes over any set of cells: the board's frame, the shade of a tutorial. Their picture contains 4 × 4 tiles. One
// tile is drawn over each point where four cells meet. Its number is a sum over those cells that belong to the set: 1 for the one
// above left, 2 above right, 4 below left, 8 below right.
class CornerTiles : public Drawable {
public:
    SpriteRef tiles;
    // Pixels in the picture: the distance from one tile to the next, and the margin around each tile.
    float step = 128, rim = 9;
    FIELDS_ON(Drawable, tiles, step, rim)
    Rect Bounds() const override { return {}; } // empty, so that the pointer passes through

protected:
    // Returns the number of the tile for the corner above left of the cell at `corner`; 0 if there is nothing to draw.
    static int TileAt(const PointGrid<bool>& cells, Point corner);
    // Draws a tile or a part of it. `place` is the tile's upper left corner, and `part` is measured from there; a whole tile is 1 wide.
    void DrawTile(Painter& painter, int tile, Vec2 place, const Rect& part = {0, 0, 1, 1}) const;
};
