#pragma once
#include <string>
#include <vector>

// A planned level as text: a motif whose zones are filled by recipes.
struct Plan {
    int number = 0;
    std::string motif, idea, hardness;
    std::vector<std::string> mechanics;     // the treasure, what guards it, what decorates it
};

// How much stands in the player's way.
struct Design {
    int colours = 5;
    int treasure = 100, guard = 100;        // per cent of the cells that the motif has for it
    bool isTreasureStrong = false, isGuardStrong = false;
    bool countsGuard = false;               // a second goal
    int extraGoal = 0;                      // pieces or bonuses to collect besides: none, some, more, many
};

std::string DrawLevel(const Plan& plan, const Design& design);
