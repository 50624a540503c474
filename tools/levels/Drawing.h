#pragma once
#include <string>
#include <vector>

// The plan of a level, in words: a motif (a picture of the board, divided into zones), and what fills its zones.
struct Plan {
    int number = 0;
    std::string motif; // "snail", or changed: "snail mirrored", "… upturned", "… lying", "… halved"
    std::string idea, hardness;
    // Names of obstacles, bonuses and other mechanics, which are defined in Recipes.h and Drawing.cpp. The first obstacle is the
    // treasure, which players have to clear; the second one guards it; the third one decorates the rest.
    std::vector<std::string> mechanics;
};

// The design of a level, which decides how demanding it is.
struct Design {
    int colours = 4;
    int share = 100; // per cent of the zone's cells that are filled
    // The most layers that the first obstacle (treasure) and the others (guard) can have, unless the plan names a number.
    int treasure = 1, guard = 1;
    bool countsGuard = false; // whether clearing the guard is a second goal
};

std::string DrawLevel(const Plan& plan, const Design& design);
