#pragma once
#include <string_view>
#include <vector>

// How a designer uses a thing: what stands in the cells of a motif's zone, what goal comes of it, and what it needs besides.
struct Recipe {
    std::string_view name;                  // in the plan
    std::string_view weak, strong;          // a cell of the board, or with `map` a sign of it
    std::string_view goal;
    std::string_view map;
    int most = 99;                          // cells; more would be too much of a good thing
    std::string_view lines;                 // more lines of the file
};

inline const std::vector<Recipe>& Recipes() {
    static const std::vector<Recipe> recipes = {
        {"turf", "1", "2", "TILE", "turf"},
        {"gold", "1", "2", "GOLDBAR", "turf"},
        {"ice", "?+ICE1", "?+ICE2", "ICE"},
        {"crates", "STONE1", "STONE2", "SIMPLE_BOX"},
        {"acorns", "COGWHEEL1", "COGWHEEL2", "COGWHEEL", "", 16},
        {"chains", "?+BLOCK1", "?+BLOCK2", "CHAIN"},
        {"earth", "GROUND2", "GROUND3", "GROUND"},
        {"nuggets", "GROUND_WITH_GOLD2", "GROUND_WITH_GOLD3", "GROUND_WITH_GOLD"},
        {"jam", "x", "x", "SPREAD_JAM", "jam", 9},
        {"sacks", "SURPRIZE:?", "SURPRIZE:?", "SURPRIZE", "", 12, "sack      LINE_H 2\nsack      LINE_V 2\nsack      BOMB 1\nsack      PLANE 1\n"},
        {"amber", "?+GLASS1", "?+GLASS2", "AMBER"},
        {"boxes", "BOX_EMPTY1:", "BOX_EMPTY2:", "COLORED_BOX", "", 14},
        {"flowers", "FLOWER2", "FLOWER3", "FLOWER", "", 12},
        {"ivy", "1", "2", "IVY", "ivy", 12},
        {"granite", "GRANITE1", "GRANITE1", "GRANITE", "", 8},
        {"pebbles", "BLACK1", "BLACK1", "PEBBLES", "", 8},
        {"jars", "JAR", "JAR", "JAR", "", 10},
        {"buried", "?+GROUND_WITH_CHIP2", "?+GROUND_WITH_CHIP3", "GROUND"},
        {"webs", "SPIDERWEB_SIMPLE_TYPE", "SPIDERWEB_SIMPLE_TYPE", "SPIDERWEB", "", 12},
        {"locks", "?+LOCK1", "?+LOCK1", "", "", 10, "cover     LOCKKEY 3..4\n"},
        {"moves", "EXTRA_MOVES3", "EXTRA_MOVES2", "", "", 4},
        // These have places of their own (Drawing.cpp).
        {"ladybugs", "", "", "HOURGLASS"},
        {"birds", "", "", "BIRD", "", 99, "cover     BIRDMOVE 3..5\n"},
        {"fox", "", "", "FOX", "", 99, "cover     FOXMOVE 3..5\n"},
        {"walls", "", "", ""},
        {"teleports", "", "", ""},
    };
    return recipes;
}
