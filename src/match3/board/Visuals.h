#pragma once
#include <string>
#include <vector>
#include "match3/board/Point.h"

// A visible change of the board, as plain data. Pieces and layers are identified by numbers that are unique in a level, so that a
// view can still refer to them when they have left the board.
struct Visual {
    // clang-format off
    enum class Kind {
        chipAdded, layerAdded, chipMoved, fall, teleport, swap, bounce, born, merge, destroyLayer, removeChip, level, replace, glow,
        beam, line, blast, plane, collect, select, hint, hideHint, key, paw, feather, jam, ivy, tile, wall, web, water, undertile, shuffle,
        trick, bag, jar, flower, addMoves, tap, score
    } kind;
    // clang-format on
    int frames = 0;                             // duration; 0: immediate
    int chip = 0, layer = 0, otherChip = 0;     // numbers; 0: none
    Point from, to;
    int level = 0, newLevel = 0;
    ChipColor color = ChipColor::NONE;
    float delay = 0;                            // seconds until it becomes visible
    std::string effect{};                       // resource path
    std::vector<Point> cells{};
    std::vector<int> pieces{};
    int variant = 0;                            // its meaning depends on the process that sends it
};

// Draws the board. A view reads the level and these messages, and changes nothing.
class BoardViews {
public:
    virtual ~BoardViews() = default;
    virtual void Tell(const Visual& visual) = 0;
};
