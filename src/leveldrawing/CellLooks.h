#pragma once
#include <functional>
#include "engine/Math.h"
#include "leveldrawing/LEGrid.h"
#include "match3/pieces/LayerRow.h"

// The names of a layer's pictures, as in the template that the game uses for this layer. `look` is a pattern such as
// "crate-{level}". `mark` is a second picture that is drawn on top of it; it can be empty.
struct LayerLook {
    std::string look, mark;
    int highestLevel = 0; // the highest level that has a picture of its own; 0: the layer has no levels
    std::string For(ChipColor color, int level) const;
};
const LayerLook& LookOf(const LayerRow& row);

// Returns the picture of the fox's road in one cell, which connects it with the road in the neighbouring cells.
std::string RoadLook(Point p, const std::function<FoxDirectionType(Point)>& roadAt);

// One thing that the editor draws for a cell.
struct LELook {
    std::string name; // for example "LE_TYPE_STONE3"
    std::string sprite;
    float z = 0;      // smaller is nearer
    Vec2 offset = {}; // from the middle of its cell
    bool canBeTransparent = false;
    bool isMirrored = false;
    float angle = 0;
    std::string text = {}; // written over the picture
    float alpha = 1;
};
std::vector<LELook> LooksOf(const LEGrid& grid, Point p);
