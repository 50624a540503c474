#pragma once
#include "engine/Enums.h"

// All layers that a piece can have, one row each: add a new blocker here. LayerRow.h explains the properties. A layer that does more
// than take hits also needs a class, in a file of its own in match3/mechanics; see docs/board.md.
//
// The numbers are stored in levels: never change one. Layers higher up in the table are further down on the piece.

// clang-format off
//    kind              class                     a piece in levels             on another piece        levels  properties                                                   sounds: destroyed, loses a level
#define EACH_LAYER(LAYER) \
LAYER(COLOR,            ChipModelSimpleColor,     ,                             ,                       0,      Coloured,                                                    none, none) \
LAYER(LINE_H,           ChipModelBonus_Line,      ,                             ,                       0,      Bonus,                                                       none, none) \
LAYER(LINE_V,           ChipModelBonus_Line,      ,                             ,                       0,      Bonus,                                                       none, none) \
LAYER(BOMB,             ChipModelBonus_Bomb,      ,                             ,                       0,      Bonus,                                                       none, none) \
LAYER(LIGHTNING,        ChipModelBonusLightning,  ,                             ,                       0,      Bonus,                                                       none, none) \
LAYER(PLANE,            ChipModelBonus_Plane,     ,                             ,                       0,      Bonus,                                                       none, none) \
LAYER(BIG_BOMB,         ChipModelBonus_BigBomb,   ,                             ,                       0,      Bonus,                                                       none, none) \
LAYER(ICE,              ChipModelThinCover,       ,                             ICE = 20,               5,      Fallable | Matchable | Blocker | AcceptJamOnDestroy | Ivy | ReplacedByBird | BirdMoveSwap | Tools | Obstacle, breakIce, breakIce) \
LAYER(BLOCK,            ChipModelBlock,           ,                             BLOCK = 10,             2,      Matchable | Blocker | AcceptJamOnDestroy | HitByLightning | Tools | Obstacle, breakChain, breakChain) \
LAYER(LOCK,             ChipModelLock,            ,                             LOCK = 80,              4,      HitByLightning | ShieldsIvy,                                 none, none) \
LAYER(GLASS,            ChipModelGlass,           ,                             GLASS = 30,             5,      NeighbourHittable | Blocker | Tools | Obstacle,              none, none) \
LAYER(GROUND_WITH_CHIP, ChipModelThinCover,       ,                             GROUND_WITH_CHIP = 110, 4,      Fallable | NeighbourHittable | BirdMoveSwap | Tools | ShieldsIvy | Obstacle, breakGround, breakGround) \
LAYER(BOX,              ChipModelBox,             BOX_EMPTY = 1700,             BOX = 90,               4,      NeighbourHittable | Tools | ShieldsIvy | Obstacle,           none, none) \
LAYER(STONE,            ChipModelStone,           STONE = 200,                  STONE = 120,            5,      NeighbourHittable | Blocker | Tools | Obstacle,              breakStone, breakStone) \
LAYER(IVY,              ChipModelIvy,             ,                             IVY = 100,              0,      Matchable | Blocker | HitByLightning | Tools,                none, none) \
LAYER(COGWHEEL,         ChipModelMultiLevelBase,  COGWHEEL = 210,               ,                       3,      Nut | NeighbourHittable | ShieldsIvy | Obstacle,             breakAcorn, none) \
LAYER(BLACK,            ChipModelMultiLevelBase,  BLACK = 310,                  ,                       3,      Nut | ShieldsIvy | Obstacle,                                 breakBlackAcorn, none) \
LAYER(GRANITE,          ChipModelMultiLevelBase,  GRANITE = 510,                ,                       2,      Blocker | HitByLightning | Tools | Obstacle,                 none, breakStone) \
LAYER(GROUND,           ChipModelMultiLevelBase,  GROUND = 410,                 ,                       5,      Fallable | NeighbourHittable | HitByLightning | BirdMoveSwap | Tools | ShieldsIvy | Obstacle, breakGround, breakGround) \
LAYER(GROUND_WITH_GOLD, ChipModelGroundWithGold,  GROUND_WITH_GOLD = 1200,      ,                       5,      Fallable | NeighbourHittable | HitByLightning | ReplacedByBird | BirdMoveSwap | Tools | ShieldsIvy | Obstacle, breakGround, breakGround) \
LAYER(SIMPLE_WEB,       ChipModelSimpleSpiderWeb, SPIDERWEB_SIMPLE_TYPE = 700,  ,                       0,      NeighbourHittable | HitByLightning | Tools,                  none, none) \
LAYER(METAL_WEB,        ChipModelMetalSpiderWeb,  SPIDERWEB_METAL_1_TYPE = 800, ,                       2,      NeighbourHittable | HitByLightning | Tools,                  none, none) \
LAYER(SPIDER,           ChipModelBase,            SPIDER = 900,                 ,                       0,      Undestroyable | HitByLightning,                              none, none) \
LAYER(FOX,              ChipModelFox,             FOX = 1400,                   ,                       0,      HitByLightning,                                              none, none) \
LAYER(FOXTARGET,        ChipModelBase,            FOXTARGET = 1450,             ,                       0,      HitByLightning,                                              none, none) \
LAYER(FOXMOVE,          ChipModelFoxMove,         ,                             FOXMOVE = 50,           0,      Coloured,                                                    none, none) \
LAYER(BIRD,             ChipModelBase,            BIRD = 1500,                  ,                       0,      Swapable | ActivateBonusBySwap | HitByLightning | Hand | ShieldsIvy, none, none) \
LAYER(BIRDMOVE,         ChipModelBirdMove,        ,                             BIRDMOVE = 60,          0,      Coloured,                                                    none, none) \
LAYER(ARROW,            ChipModelColor,           ,                             ARROW = 40,             0,      Coloured,                                                    none, none) \
LAYER(LOCKKEY,          ChipModelLockKey,         ,                             LOCKKEY = 70,           0,      Coloured,                                                    none, none) \
LAYER(SURPRIZE,         ChipModelSurprize,        ,                             SURPRIZE = 130,         0,      Coloured | Obstacle,                                         none, none) \
LAYER(HOURGLASS,        ChipModelHourGlass,       HOURGLASS = 1300,             ,                       0,      Free | ActivateBonusBySwap | HitTileAnyway | SpreadJamAnyway | HitByLightning | Hand | BirdMoveSwap | Ivy, none, none) \
LAYER(FLOWER,           ChipModelFlower,          FLOWER = 1600,                ,                       5,      HitByFlower | NeighbourHittable | HitByLightning | Tools | Obstacle, none, none) \
LAYER(EXTRA_MOVES,      ChipModelAddMoves,        EXTRA_MOVES = 1001,           ,                       5,      Free | NeighbourHittable | ActivateBonusBySwap | HitByLightning | Tools | ShieldsIvy | Obstacle, none, none) \
LAYER(JAR,              ChipModelJar,             JAR = 1800,                   ,                       0,      Free | NeighbourHittable | ActivateBonusBySwap | GrowIvyOver | Hand | ShieldsIvy, breakJar, none)
// clang-format on

#define LAYER_KIND(kind, ...) kind,
enum class LayerKind { EACH_LAYER(LAYER_KIND) };
#undef LAYER_KIND

// ---- the names of layers in levels

constexpr EnumRow RowOfMember(std::string_view text) { // splits "ICE = 20" into name and number
    const size_t end = text.find(' ');
    int64_t value = 0;
    for (char digit : text.substr(end + 3)) value = value * 10 + digit - '0';
    return {text.substr(0, end), value};
}
#define MEMBER(...) __VA_OPT__(__VA_ARGS__, )
#define MEMBER_ROW(...) __VA_OPT__(RowOfMember(#__VA_ARGS__), )

#define PIECE(kind, Class, piece, ...) MEMBER(piece)
#define PIECE_ROW(kind, Class, piece, ...) MEMBER_ROW(piece)
// The types of pieces that are neither a colour nor a bonus. The last two have no row of their own in the table.
enum class ChipTypes { EACH_LAYER(PIECE) OWL = 600, SPIDERWEB_METAL_2_TYPE = 801 };
constexpr std::span<const EnumRow> EnumRowsOf(const ChipTypes*) {
    static constexpr EnumRow rows[] = {EACH_LAYER(PIECE_ROW){"OWL", 600}, {"SPIDERWEB_METAL_2_TYPE", 801}};
    return rows;
}

#define COVER(kind, Class, piece, cover, ...) MEMBER(cover)
#define COVER_ROW(kind, Class, piece, cover, ...) MEMBER_ROW(cover)
enum class ModifierType { NONE, EACH_LAYER(COVER) }; // layers put on a piece
constexpr std::span<const EnumRow> EnumRowsOf(const ModifierType*) {
    static constexpr EnumRow rows[] = {{"NONE", 0}, EACH_LAYER(COVER_ROW)};
    return rows;
}
#undef MEMBER
#undef MEMBER_ROW
#undef PIECE
#undef PIECE_ROW
#undef COVER
#undef COVER_ROW
