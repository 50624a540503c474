#pragma once
#include <string_view>
#include <vector>
#include "match3/board/BoardEnums.h"

// Rules for contents that can't share a cell. Each kind that a designer can place is listed with the kinds that it excludes; each
// pair is listed once. The level editor enforces these rules, and `levels check` reports violations.
// clang-format off
enum class CommonCellContentType {
    UNKNOWN, CHIP, STONE, GROUND_WITH_GOLD, GROUND, BOX_EMPTY, FOX, FOXTARGET, BIRD, COGWHEEL, HOURGLASS, GRANITE, FLOWER, BLACK, EXTRA_MOVES, JAR,
    BONUS, GROUND_WITH_CHIP, STONE_CHIP, BLOCK, ICE, FOXMOVE, BIRDMOVE, IVY_1, IVY_2, BOX, GLASS, SURPRIZE, TILE, JAM, TELEPORT, UNDERTILE, FOX_ROAD,
    BIRD_BORN, WALL, CHIP_TYPES /* an exit */, BORN_POINTS, NM, WATER, BONUS_PLUS, BONUS_MINUS
};
// clang-format on

struct Incompatible {
    CommonCellContentType kind;
    std::vector<CommonCellContentType> others;
};
const std::vector<Incompatible>& IncompatibleContents();
// Whether placing `placed` in a cell removes `there` from it. Walls, exits, water and the points where birds appear
// remove nothing.
bool Blocks(CommonCellContentType placed, CommonCellContentType there);

CommonCellContentType ToCommonCellContentType(std::string_view piece); // `piece`: name of a piece, a bonus or a colour
CommonCellContentType ToCommonCellContentType(ModifierType type);
