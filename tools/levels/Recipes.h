#pragma once
#include <string_view>
#include <vector>

// How a designer uses a thing: what stands in the cells of a motif's zone, what goal comes of it, and what it needs besides.
struct Recipe {
    std::string_view name;                  // in the plan
    std::string_view weak, strong;          // a cell of the board; empty: see `map`
    std::string_view goal;
    std::string_view map, weakSign, strongSign;
    std::string_view lines;                 // more lines of the file
};

inline const std::vector<Recipe>& Recipes() {
    static constexpr std::string_view sacks = "sack      LINE_H 2\nsack      LINE_V 2\nsack      BOMB 1\nsack      PLANE 1\n";
    static const std::vector<Recipe> recipes = {
        {"turf", "", "", "TILE", "turf", "1", "2"},
        {"gold", "", "", "GOLDBAR", "turf", "1", "2"},
        {"ice", "?+ICE1", "?+ICE2", "ICE"},
        {"crates", "STONE1", "STONE2", "SIMPLE_BOX"},
        {"acorns", "COGWHEEL1", "COGWHEEL2", "COGWHEEL"},
        {"chains", "?+BLOCK1", "?+BLOCK2", "CHAIN"},
        {"earth", "GROUND1", "GROUND2", "GROUND"},
        {"nuggets", "GROUND_WITH_GOLD1", "GROUND_WITH_GOLD2", "GROUND_WITH_GOLD"},
        {"jam", "", "", "SPREAD_JAM", "jam", "x", "x"},
        {"sacks", "SURPRIZE:?", "SURPRIZE:?", "SURPRIZE", "", "", "", sacks},
        {"amber", "?+GLASS1", "?+GLASS2", "AMBER"},
        {"boxes", "BOX_EMPTY1:", "BOX_EMPTY2:", "COLORED_BOX"},
        {"flowers", "FLOWER2", "FLOWER3", "FLOWER"},
        {"ivy", "", "", "IVY", "ivy", "1", "2"},
        {"granite", "GRANITE1", "GRANITE2", "GRANITE"},
        {"pebbles", "BLACK1", "BLACK2", "PEBBLES"},
        {"jars", "JAR", "JAR", "JAR"},
        {"buried", "?+GROUND_WITH_CHIP1", "?+GROUND_WITH_CHIP2", "GROUND"},
        {"webs", "SPIDERWEB_SIMPLE_TYPE", "SPIDERWEB_SIMPLE_TYPE", "SPIDERWEB"},
        {"locks", "?+LOCK1", "?+LOCK1", "", "", "", "", "cover     LOCKKEY 3..4\n"},
        {"ladybugs", "", "", "HOURGLASS"},
        {"birds", "", "", "BIRD", "", "", "", "cover     BIRDMOVE 3..5\n"},
        {"fox", "", "", "FOX", "", "", "", "cover     FOXMOVE 3..5\n"},
    };
    return recipes;
}
