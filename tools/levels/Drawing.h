#pragma once
#include <string>
#include <vector>

// A planned level as text: a motif whose zones are filled by recipes.
struct Plan {
    int number = 0;
    std::string motif;                      // "snail", "snail mirrored"; also upturned, lying or halved
    std::string idea, hardness;
    std::vector<std::string> mechanics;     // the treasure, what guards it, what decorates it; then tools, rain and ways (Drawing.cpp)
};

// How much stands in the player's way.
struct Design {
    int colours = 4;
    int share = 100;                        // per cent of the picture
    int treasure = 1, guard = 1;            // layers, where the plan says nothing
    bool countsGuard = false;               // a second goal
};

std::string DrawLevel(const Plan& plan, const Design& design);
