#pragma once
#include <cstdlib>
#include <string>
#include <string_view>
#include <vector>
#include "match3/board/Point.h"

// An obstacle for drafts of new levels: what to write into the level file for each of its cells, and the goal that belongs to
// it. In `cell` and `over`, '*' is replaced by the number of layers. In plan.csv, "ice3" means three layers of ice; for "ice",
// the draft chooses one or two.
struct Recipe {
    std::string_view name; // the word for it in plan.csv
    std::string_view cell; // text of a cell in the level file
    std::string_view goal;
    std::string_view map;   // the section of the level file that contains `cell`; empty for the section "board"
    std::string_view over;  // text of this obstacle when it covers another piece; empty if it can't
    int usual = 1;          // most layers in a cell, if the plan gives no number
    int most = 99;          // most cells; more wouldn't be fun
    std::string_view lines; // other lines that the level file needs for this recipe
};

inline constexpr std::string_view inSacks = "sack      LINE_H 2\nsack      LINE_V 2\nsack      BOMB 1\nsack      PLANE 1\n";

inline const std::vector<Recipe>& Recipes() {
    static const std::vector<Recipe> recipes = {
        {"turf", "*", "TILE", "turf", "", 2},
        {"gold", "*", "GOLDBAR", "turf", "", 2},
        {"ice", "?+ICE*", "ICE", "", "ICE*", 2},
        {"crates", "STONE*", "SIMPLE_BOX", "", "STONE*", 2},
        {"acorns", "COGWHEEL*", "COGWHEEL", "", "", 2, 16},
        {"chains", "?+BLOCK*", "CHAIN", "", "BLOCK*", 2},
        {"earth", "GROUND*", "GROUND", "", "GROUND_WITH_CHIP*", 3},
        {"nuggets", "GROUND_WITH_GOLD*", "GROUND_WITH_GOLD", "", "", 3},
        {"buried", "?+GROUND_WITH_CHIP*", "GROUND", "", "GROUND_WITH_CHIP*", 2},
        {"jam", "x", "SPREAD_JAM", "jam", "", 1, 9},
        {"sacks", "SURPRIZE:?", "SURPRIZE", "", "", 1, 12, inSacks},
        {"amber", "?+GLASS*", "AMBER", "", "GLASS*", 2},
        {"boxes", "BOX_EMPTY*:", "COLORED_BOX", "", "BOX*:", 2, 16},
        {"parcels", "?+BOX*:", "COLORED_BOX", "", "BOX*:", 1, 16},
        {"flowers", "FLOWER*", "FLOWER", "", "", 3, 12},
        {"ivy", "1", "IVY", "ivy", "", 1, 12},
        {"granite", "GRANITE*", "GRANITE", "", "", 1, 12},
        {"pebbles", "BLACK*", "PEBBLES", "", "", 1, 10},
        {"jars", "JAR", "JAR", "", "", 1, 10},
        {"webs", "SPIDERWEB_SIMPLE_TYPE", "SPIDERWEB", "", "", 1, 14},
        {"steel", "SPIDERWEB_METAL_*_TYPE", "SPIDERWEB", "", "", 1, 10},
        {"locks", "?+LOCK*", "", "", "LOCK*", 1, 10, "cover     LOCKKEY 3..4\n"},
    };
    return recipes;
}

// Things that keep falling in during the whole level.
struct Rain {
    std::string_view name, line;
};
inline constexpr Rain rains[] = {
    {"rain-acorns", "spawn     COGWHEEL 2..4 levels 1:1"},
    {"rain-pebbles", "spawn     BLACK 1..2 levels 1:1"},
    {"rain-earth", "spawn     GROUND 2..4 levels 1:2 2:1"},
    {"rain-nuggets", "spawn     GROUND_WITH_GOLD 2..3 levels 1:2 2:1"},
    {"rain-jars", "spawn     JAR 1..2"},
    {"rain-moves", "spawn     EXTRA_MOVES 1..1 levels 1:2 2:1"},
    {"rain-ladybugs", "spawn     HOURGLASS 1..2"},
    {"rain-ice", "cover     ICE 3..5 levels 1:3 2:1"},
    {"rain-chains", "cover     BLOCK 2..3 levels 1:1"},
    {"rain-amber", "cover     GLASS 2..4 levels 1:1"},
    {"rain-sacks", "cover     SURPRIZE 1..2\nsack      LINE_H 1\nsack      LINE_V 1\nsack      BOMB 1"},
};

// Bonuses that are on the board from the start, so that players can plan with them. Those that hit fixed cells are placed where
// they hit as much of the motif's picture as possible. If the picture is symmetric, they are placed in mirrored pairs.
struct Tool {
    std::string_view name;
    std::vector<std::string_view> bonuses; // alternatives: the one that finds the best place is used
    int count = 2;
};
inline const std::vector<Tool>& Tools() {
    static const std::vector<Tool> tools = {
        {"arrows", {"LINE_H", "LINE_V"}}, {"bombs", {"BOMB"}},   {"rockets", {"PLANE"}},
        {"rainbow", {"LIGHTNING"}, 1},    {"bomb", {"BOMB"}, 1}, {"time", {"EXTRA_MOVES2"}},
        {"presents", {"SURPRIZE:?"}, 6},
    };
    return tools;
}

// Replaces the star in a recipe's cell by the number of layers.
inline std::string Layered(std::string_view cell, int strength) {
    std::string text(cell);
    if (const size_t star = text.find('*'); star != std::string::npos) text.replace(star, 1, std::to_string(strength));
    return text;
}

// Whether a bonus at `from` clears the cell `p`.
inline bool Hits(std::string_view bonus, Point from, Point p) {
    if (bonus == "LINE_H") return from.Y == p.Y;
    if (bonus == "LINE_V") return from.X == p.X;
    // Wider than the blast, because players can move the bomb by a cell first.
    if (bonus == "BOMB") return Point::Distance(from, p) <= 2.5f;
    return std::abs(from.X - p.X) + std::abs(from.Y - p.Y) == 1;
}
