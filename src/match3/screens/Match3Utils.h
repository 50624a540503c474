#pragma once
#include "engine/draw/Camera.h"
#include "match3/board/Point.h"

// Turns places on the board into places in the world, and back. A cell is one unit wide; rows grow downwards, the world upwards. Smaller z
// lies nearer.
namespace Match3Utils {

namespace Depth {
inline constexpr float border = 11, cell = 10, water = 9, jam = 7, undertile = 6, ground = 4, light = 3, under = 2, piece = 0, wall = -0.3f,
                       lifted = -0.5f, mark = -2, effect = -5, hint = -7, camera = -10;
}

inline Vec3 GridToWorld(int x, int y, float z) { return {static_cast<float>(x), static_cast<float>(-y), z}; }
inline Vec3 GridToWorld(Point pos, float z = 0) { return GridToWorld(pos.X, pos.Y, z); }
Point WorldToGrid(Vec2 position);                       // the nearest cell; halves go away from zero
inline constexpr Vec2 Marks{0.24f, -0.23f};             // from a piece's middle to that of the mark on it
Vec2 GridToScreen(Point pos);                           // the middle of a cell, for what stands on a canvas

int Match3LayerMask();                                  // what the pointer can hit on the board
Point GetGridPosByMousePos();                           // the cell under the pointer; NaN beside the board
Point GetGridPosByMousePosOutsideGrid();                // the same, beside the board too

const char* PieceName(ChipColor color);                 // "strawberry", as its pictures are called; "empty" without a colour
float Along(std::initializer_list<Vec2> curve, float t);        // its height at t; x of the curve's corners grows from 0 to 1

}

// On the board's camera: keeps a cell as large as the cards beside the board expect, however tall the window is.
struct Match3Camera : Component {
    static void ZoomOut(float way);                     // by developers; it stays so for this run
    void OnCreated() override { OnUpdate(); }
    void OnUpdate() override;
};
