#pragma once
#include <cstdint>
#include <string_view>
#include "match3/board/BoardWorld.h"

// What a layer says yes to. The top one answers for its piece, unless all of them are asked, or any.
namespace Answer {
// clang-format off
constexpr uint64_t
    Swapable = 1 << 0,                  // the player can move it
    Fallable = 1 << 1,
    Matchable = 1 << 2,                 // all: it counts for a match; on top: a match hits it
    NeighbourHittable = 1 << 3,         // so does a match beside it
    Blocker = 1 << 4,                   // no match turns it into a bonus
    Undestroyable = 1 << 5,             // any: jam need not reach its cell
    AcceptJamOnDestroy = 1 << 6,        // a hit brings jam here when it takes the layer off,
    SpreadJamAnyway = 1 << 7,           // and when it doesn't
    ActivateBonusBySwap = 1 << 8,       // a bonus that is swapped with it goes off,
    ActivateLightningBySwap = 1 << 9,   // and a rainbow does
    GrowIvyUnder = 1 << 10,             // all: new ivy can grow on the ground below it,
    GrowIvyOver = 1 << 11,              // and from there over it
    ReplacedByWeb = 1 << 12,            // all: a new web can take its place
    HitTileOnDestroy = 1 << 13,         // turf below is hit when the piece goes,
    HitTileAnyway = 1 << 14,            // or by each hit on the piece
    HitByLightning = 1 << 15,
    HitByFlower = 1 << 16,              // by another one's burst
    ReplacedByBird = 1 << 17,           // a new bird can take its place
    BirdMoveSwap = 1 << 18,             // all: a climbing bird changes places with it
    Hammer = 1 << 19, Pick = 1 << 20, Hand = 1 << 21,           // all: these tricks can be used on it
    ShieldsIvy = 1 << 22,               // any: a hit leaves the ivy on the ground
    Obstacle = 1 << 23;                 // any: planes take it when their goal has nothing better
// clang-format on

constexpr uint64_t Tools = Hammer | Pick, Tricks = Tools | Hand, Ivy = GrowIvyUnder | GrowIvyOver, Free = Swapable | Fallable,
                   Coloured = Free | Matchable | AcceptJamOnDestroy | ActivateBonusBySwap | ActivateLightningBySwap | Ivy | ReplacedByWeb |
                              HitTileOnDestroy | HitByLightning | ReplacedByBird | BirdMoveSwap | Tricks,
                   Bonus = Free | AcceptJamOnDestroy | ActivateLightningBySwap | Ivy | HitTileOnDestroy | HitByLightning | BirdMoveSwap |
                           Tricks,
                   Nut = Free | ActivateBonusBySwap | Ivy | HitByLightning | ReplacedByBird | BirdMoveSwap | Tricks;
}

class Chip;
class ChipModelBase;

// What a layer is made of; each kind takes what it knows.
struct LayerArgs {
    ChipColor color = ChipColor::NONE;
    int level = 0;
    bool mirror = false;                                // the other drawing of a chain
    bool uberPlane = false;                             // always finds what the goals need most
};

// A row of LayerTable.h.
struct LayerRow {
    LayerKind kind;
    std::string_view name;                              // the kind's own; its looks are called so
    std::string_view piece, cover;                      // its names in levels, alone and over a piece; empty: it can't stand so
    uint64_t answers;
    BoardSound removed, lowered;
    BonusType bonus;
    ChipModelBase& (*make)(Chip& rootChip, const LayerRow& row, const LayerArgs& args);

    constexpr bool IsColoured() const { return (answers & Answer::Coloured) == Answer::Coloured; }       // it matches by its own colour
};

const LayerRow& RowOf(LayerKind kind);
const LayerRow* FindPiece(std::string_view name);       // "COGWHEEL"; null when nothing is built for it
const LayerRow* FindCover(std::string_view name);       // "ICE"
