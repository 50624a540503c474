#pragma once
#include "match3/board/BoardEnums.h"

// What a colour is called in the names of pictures, such as "charm-strawberry"; "empty" without a colour.
constexpr const char* PieceName(ChipColor color) {
    constexpr const char* names[] = {"empty", "strawberry", "clover", "blueberries", "star", "tangerine", "gem", "tulip"};
    return names[static_cast<int>(color) + 1];
}
