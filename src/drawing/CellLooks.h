#pragma once
#include <functional>
#include "drawing/LEGrid.h"
#include "engine/Math.h"
#include "match3/board/LayerRow.h"

// What the game's own template of a layer shows: a look, "crate-{level}", and what may lie on it.
struct LayerLook {
    std::string look, mark;
    int highestLevel = 0;                   // that has a picture; what is harder looks like it. 0: there are none
    std::string For(ChipColor color, int level) const;
};
const LayerLook& LookOf(const LayerRow& row);

// A piece of the fox's road bends towards those before and behind it.
std::string RoadLook(Point p, const std::function<FoxDirectionType(Point)>& roadAt);

// One thing that the editor draws for a cell.
struct LELook {
    std::string name;                       // "LE_TYPE_STONE3"
    std::string sprite;
    float z = 0;                            // smaller lies nearer
    Vec2 offset = {};                       // from the middle of its cell
    bool canBeTransparent = false;
    bool isMirrored = false;
    float angle = 0;
    std::string text = {};                  // at the same place
    float alpha = 1;
};
std::vector<LELook> LooksOf(const LEGrid& grid, Point p);
