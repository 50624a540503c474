#pragma once
#include <string>
#include <vector>
#include "match3/board/Point.h"

// What the player sees of a process, as plain data. Pieces and layers are named by numbers that never repeat in a level, so
// that a view can hold on to what has left the board.
struct Visual {
    // clang-format off
    enum class Kind {
        chipAdded, layerAdded, chipMoved, fall, teleport, swap, bounce, born, merge, destroyLayer, removeChip, level, replace, glow,
        beam, line, blast, plane, collect, select, hint, hideHint, key, paw, feather, jam, ivy, tile, wall, web, water, undertile, shuffle,
        trick, bag, jar, flower, addMoves, tap, score
    } kind;
    // clang-format on
    int frames = 0;                             // how long; 0: at once
    int chip = 0, layer = 0, otherChip = 0;     // numbers; 0: none
    Point from, to;
    int level = 0, newLevel = 0;
    ChipColor color = ChipColor::NONE;
    float delay = 0;                            // seconds before anything is seen
    std::string effect{};                       // resource path
    std::vector<Point> cells{};
    std::vector<int> pieces{};
    int variant = 0;                            // the process that sends it says what it means
};

// Whoever draws the board. It reads the level and these words, and changes nothing.
class BoardViews {
public:
    virtual ~BoardViews() = default;
    virtual void Tell(const Visual& visual) = 0;
};
