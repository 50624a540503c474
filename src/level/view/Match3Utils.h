#pragma once
#include "engine/draw/Camera.h"
#include "engine/ui/Pointer.h"
#include "match3/board/Point.h"

// Converts positions on the board into positions in the world, and back. A cell is one unit wide. Rows are counted downwards, but
// y of the world points up. A smaller z is nearer to the viewer.
namespace Match3Utils {

namespace Depth {
inline constexpr float border = 11, cell = 10, water = 9, jam = 7, undertile = 6, ground = 4, light = 3, under = 2, piece = 0, wall = -0.3f,
                       lifted = -0.5f, mark = -2, effect = -5, hint = -7, camera = -10;
}

inline Vec3 GridToWorld(int x, int y, float z) { return {static_cast<float>(x), static_cast<float>(-y), z}; }
inline Vec3 GridToWorld(Point pos, float z = 0) { return GridToWorld(pos.X, pos.Y, z); }
Point WorldToGrid(Vec2 position);           // the nearest cell; halves are rounded away from zero
inline constexpr Vec2 Marks{0.24f, -0.23f}; // from the middle of a piece to the middle of the mark on it
Vec2 GridToScreen(Point pos);               // the middle of a cell, for objects on a canvas

int Match3LayerMask();                                          // the layers that the pointer can hit on the board
Point GetGridPosByMousePos(Vec2 pointer = Pointer::Position()); // the cell under the pointer; NaN off the board
Point GetGridPosByMousePosOutsideGrid();                        // the position under the pointer, also off the board

float Along(std::initializer_list<Vec2> curve, float t); // y of the curve at x = t; the x of its points grows from 0 to 1

}

// A component of the board's camera. In each window, it enlarges the board by the same factor as the cards beside it.
struct Match3Camera : Component {
    // For developers: shows more around the board, or less if `by` is negative. This lasts until the program ends.
    static void ZoomOut(float by);
    void OnCreated() override { OnUpdate(); }
    void OnUpdate() override;

private:
    float zoom = 1; // stays when the level ends, because the board is visible until the curtain has closed
};
