#pragma once
#include <cstdint>
#include <string_view>
#include "match3/board/BoardWorld.h"

// What a layer says yes to.
namespace Answer {
constexpr uint64_t Swapable = 1 << 0, Fallable = 1 << 1, Matchable = 1 << 2,
                   NeighbourHittable = 1 << 3,                         // by a match beside it
    Blocker = 1 << 4, Undestroyable = 1 << 5, AcceptJamOnDestroy = 1 << 6, SpreadJamAnyway = 1 << 7, ActivateBonusBySwap = 1 << 8,
                   ActivateLightningBySwap = 1 << 9, GrowIvyUnder = 1 << 10, GrowIvyOver = 1 << 11, ReplacedByWeb = 1 << 12,
                   HitTileOnDestroy = 1 << 13, HitTileAnyway = 1 << 14, HitByLightning = 1 << 15, HitByFlower = 1 << 16,
                   ReplacedByBird = 1 << 17, BirdMoveSwap = 1 << 18,   // a climbing bird changes places with it
    Hammer = 1 << 19, Pick = 1 << 20, Hand = 1 << 21,
                   ShieldsIvy = 1 << 22,                               // a hit leaves the ivy on the ground
    Obstacle = 1 << 23;                                 // planes take it when their goal has nothing better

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
