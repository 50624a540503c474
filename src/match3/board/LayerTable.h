#pragma once
#include <cstdint>
#include <string_view>
#include "match3/board/BoardEnums.h"
#include "match3/board/BoardWorld.h"

// All layers that a piece can have, a row each. A new blocker is a row here and a file in match3/mechanics with its class
// (none, if it only takes hits); see docs/board.md.

// What a layer says yes to.
namespace Answer {
constexpr uint64_t
    Swapable = 1 << 0, Fallable = 1 << 1, Matchable = 1 << 2,
    NeighbourHittable = 1 << 3,                         // by a match beside it
    Blocker = 1 << 4, Undestroyable = 1 << 5,
    AcceptJamOnDestroy = 1 << 6, SpreadJamAnyway = 1 << 7,
    ActivateBonusBySwap = 1 << 8, ActivateLightningBySwap = 1 << 9,
    GrowIvyUnder = 1 << 10, GrowIvyOver = 1 << 11, ReplacedByWeb = 1 << 12,
    HitTileOnDestroy = 1 << 13, HitTileAnyway = 1 << 14,
    HitByLightning = 1 << 15, HitByFlower = 1 << 16,
    ReplacedByBird = 1 << 17, BirdMoveSwap = 1 << 18,   // a climbing bird changes places with it
    Hammer = 1 << 19, Pick = 1 << 20, Hand = 1 << 21;

constexpr uint64_t Tools = Hammer | Pick, Tricks = Tools | Hand, Ivy = GrowIvyUnder | GrowIvyOver, Free = Swapable | Fallable,
    Coloured = Free | Matchable | AcceptJamOnDestroy | ActivateBonusBySwap | ActivateLightningBySwap | Ivy | ReplacedByWeb | HitTileOnDestroy |
               HitByLightning | ReplacedByBird | BirdMoveSwap | Tricks,
    Bonus = Free | AcceptJamOnDestroy | ActivateLightningBySwap | Ivy | HitTileOnDestroy | HitByLightning | BirdMoveSwap | Tricks,
    Nut = Free | ActivateBonusBySwap | Ivy | HitByLightning | ReplacedByBird | BirdMoveSwap | Tricks;
}

//    kind       class                      as a piece                  as a cover          says yes to                       sounds: it goes, it loses a level
#define EACH_LAYER(LAYER) \
LAYER(COLOR,            ChipModelSimpleColor,     "",                         "",                 Coloured,                                                      none, none) \
LAYER(LINE_H,           ChipModelBonus_Line,      "LINE_H",                   "",                 Bonus,                                                         none, none) \
LAYER(LINE_V,           ChipModelBonus_Line,      "LINE_V",                   "",                 Bonus,                                                         none, none) \
LAYER(BOMB,             ChipModelBonus_Bomb,      "BOMB",                     "",                 Bonus,                                                         none, none) \
LAYER(LIGHTNING,        ChipModelBonusLightning,  "LIGHTNING",                "",                 Bonus,                                                         none, none) \
LAYER(PLANE,            ChipModelBonus_Plane,     "PLANE",                    "",                 Bonus,                                                         none, none) \
LAYER(BIG_BOMB,         ChipModelBonus_BigBomb,   "BIG_BOMB",                 "",                 Bonus,                                                         none, none) \
LAYER(ICE,              ChipModelIce,             "",                         "ICE",              Fallable | Matchable | Blocker | AcceptJamOnDestroy | Ivy | ReplacedByBird | BirdMoveSwap | Tools, breakIce, breakIce) \
LAYER(BLOCK,            ChipModelBlock,           "",                         "BLOCK",            Matchable | Blocker | AcceptJamOnDestroy | HitByLightning | Tools, breakChain, breakChain) \
LAYER(LOCK,             ChipModelLock,            "",                         "LOCK",             HitByLightning,                                                none, none) \
LAYER(GLASS,            ChipModelGlass,           "",                         "GLASS",            NeighbourHittable | Blocker | Tools,                           none, none) \
LAYER(GROUND_WITH_CHIP, ChipModelGroundWithChip,  "",                         "GROUND_WITH_CHIP", Fallable | NeighbourHittable | BirdMoveSwap | Tools,           breakGround, breakGround) \
LAYER(BOX,              ChipModelBox,             "BOX_EMPTY",                "BOX",              NeighbourHittable | Tools,                                     none, none) \
LAYER(STONE,            ChipModelStone,           "STONE",                    "STONE",            NeighbourHittable | Blocker | Tools,                           breakStone, breakStone) \
LAYER(IVY,              ChipModelIvy,             "",                         "IVY",              Matchable | Blocker | HitByLightning | Tools,                  none, none) \
LAYER(COGWHEEL,         ChipModelMultiLevelBase,  "COGWHEEL",                 "",                 Nut | NeighbourHittable,                                       breakAcorn, none) \
LAYER(BLACK,            ChipModelMultiLevelBase,  "BLACK",                    "",                 Nut,                                                           breakBlackAcorn, none) \
LAYER(GRANITE,          ChipModelMultiLevelBase,  "GRANITE",                  "",                 Blocker | HitByLightning | Tools,                              none, breakStone) \
LAYER(GROUND,           ChipModelMultiLevelBase,  "GROUND",                   "",                 Fallable | NeighbourHittable | HitByLightning | BirdMoveSwap | Tools, breakGround, breakGround) \
LAYER(GROUND_WITH_GOLD, ChipModelGroundWithGold,  "GROUND_WITH_GOLD",         "",                 Fallable | NeighbourHittable | HitByLightning | ReplacedByBird | BirdMoveSwap | Tools, breakGround, breakGround) \
LAYER(SIMPLE_WEB,       ChipModelSimpleSpiderWeb, "SPIDERWEB_SIMPLE_TYPE",    "",                 NeighbourHittable | HitByLightning | Tools,                    none, none) \
LAYER(METAL_WEB,        ChipModelMetalSpiderWeb,  "SPIDERWEB_METAL_1_TYPE",   "",                 NeighbourHittable | HitByLightning | Tools,                    none, none) \
LAYER(SPIDER,           ChipModelBase,            "SPIDER",                   "",                 Undestroyable | HitByLightning,                                none, none) \
LAYER(FOX,              ChipModelFox,             "FOX",                      "",                 HitByLightning,                                                none, none) \
LAYER(FOXTARGET,        ChipModelBase,            "FOXTARGET",                "",                 HitByLightning,                                                none, none) \
LAYER(FOXMOVE,          ChipModelFoxMove,         "FOXMOVE",                  "",                 Coloured,                                                      none, none) \
LAYER(BIRD,             ChipModelBase,            "BIRD",                     "",                 Swapable | ActivateBonusBySwap | HitByLightning | Hand,        none, none) \
LAYER(BIRDMOVE,         ChipModelBirdMove,        "BIRDMOVE",                 "",                 Coloured,                                                      none, none) \
LAYER(ARROW,            ChipModelColor,           "ARROW",                    "",                 Coloured,                                                      none, none) \
LAYER(LOCKKEY,          ChipModelLockKey,         "LOCKKEY",                  "",                 Coloured,                                                      none, none) \
LAYER(SURPRIZE,         ChipModelSurprize,        "SURPRIZE",                 "",                 Coloured,                                                      none, none) \
LAYER(HOURGLASS,        ChipModelHourGlass,       "HOURGLASS",                "",                 Free | ActivateBonusBySwap | HitTileAnyway | SpreadJamAnyway | HitByLightning | Hand | BirdMoveSwap | Ivy, none, none) \
LAYER(FLOWER,           ChipModelFlower,          "FLOWER",                   "",                 HitByFlower | NeighbourHittable | HitByLightning | Tools,      none, none) \
LAYER(EXTRA_MOVES,      ChipModelAddMoves,        "EXTRA_MOVES",              "",                 Free | NeighbourHittable | ActivateBonusBySwap | HitByLightning | Tools, none, none) \
LAYER(JAR,              ChipModelJar,             "JAR",                      "",                 Free | NeighbourHittable | ActivateBonusBySwap | GrowIvyOver | Hand, breakJar, none)

#define LAYER_KIND(kind, ...) kind,
enum class LayerKind { EACH_LAYER(LAYER_KIND) };
#undef LAYER_KIND

class Chip;
class ChipModelBase;

// What a layer is made of; each kind takes what it knows.
struct LayerArgs {
    ChipColor color = ChipColor::NONE;
    int level = 0;
    bool mirror = false;                                // the other drawing of a chain
    bool uberPlane = false;                             // always finds what the goals need most
};

struct LayerRow {
    LayerKind kind;
    std::string_view name;                              // the kind's own; its looks are called so
    std::string_view piece, cover;                      // its names in levels, alone and over a piece; empty: it can't stand so
    uint64_t answers;
    BoardSound removed, lowered;
    BonusType bonus;
    ChipModelBase& (*make)(Chip& rootChip, const LayerRow& row, const LayerArgs& args);

    bool IsColoured() const { return (answers & Answer::Coloured) == Answer::Coloured; }       // it matches by its own colour
};

const LayerRow& RowOf(LayerKind kind);
const LayerRow* FindPiece(std::string_view name);       // "COGWHEEL"; null when nothing is built for it
const LayerRow* FindCover(std::string_view name);       // "ICE"
