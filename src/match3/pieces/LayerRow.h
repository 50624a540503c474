#pragma once
#include <cstdint>
#include <string_view>
#include "match3/board/BoardContext.h"

// The properties of a layer, as bit flags. A piece has those of its top layer, except where a line says otherwise.
namespace Trait {
// clang-format off
constexpr uint64_t
    Swapable = 1 << 0,                  // the player can move it
    Fallable = 1 << 1,                  // without it, the piece stays in its cell and stops pieces that fall
    // If all layers have it, the piece counts towards a match. If the top layer has it, a match hits the piece.
    Matchable = 1 << 2,
    NeighbourHittable = 1 << 3,         // matches and rainbows that clear a cell beside it hit it
    // No match turns the piece into a bonus, hits don't reach the ivy below it, and rockets look for it if jam or gold is a goal.
    Blocker = 1 << 4,
    Undestroyable = 1 << 5,             // if any layer has it: the piece's cell doesn't count for the jam goal
    AcceptJamOnDestroy = 1 << 6,        // jam can spread to the cell when a hit destroys the layer
    SpreadJamAnyway = 1 << 7,           // jam can spread to the cell when the layer survives a hit
    ActivateBonusBySwap = 1 << 8,       // a bonus that is swapped with it goes off
    ActivateLightningBySwap = 1 << 9,   // a rainbow that is swapped with it goes off
    GrowIvyUnder = 1 << 10,             // if all layers have it: new ivy can grow on the ground below the piece
    GrowIvyOver = 1 << 11,              // if all layers have it: ivy on the ground can grow over the piece
    ReplacedByWeb = 1 << 12,            // if all layers have it: a new web can take the piece's place
    HitTileOnDestroy = 1 << 13,         // the turf (tile) below is hit when the piece is destroyed
    HitTileAnyway = 1 << 14,            // the turf (tile) below is hit by each hit on the piece
    HitByLightning = 1 << 15,
    HitByFlower = 1 << 16,              // the burst of a flower hits it
    ReplacedByBird = 1 << 17,           // a new bird can take its place
    BirdMoveSwap = 1 << 18,             // if all layers have it: a climbing bird can swap places with the piece
    Hammer = 1 << 19, Pick = 1 << 20, Hand = 1 << 21,           // if all layers have it: these tricks can be used on the piece
    ShieldsIvy = 1 << 22,               // if any layer has it: a hit doesn't reach the ivy on the ground
    Obstacle = 1 << 23;                 // if any layer has it: rockets fly to the piece if they find nothing that a goal needs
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

// Parameters of a new layer; each kind uses those that it needs.
struct LayerArgs {
    ChipColor color = ChipColor::NONE;
    int level = 0;
    bool mirror = false;    // shows the mirrored picture of a chain
    bool uberPlane = false; // this rocket always flies to what the goals need most
};

// A row of LayerTable.h.
struct LayerRow {
    LayerKind kind;
    std::string_view name;         // name of the kind, also used in the path of its template
    std::string_view piece, cover; // names in levels, as a piece and as a cover; empty if it can't be one
    int levels;                    // the highest level that a level file may contain; each has a picture. 0 if it has no levels
    uint64_t traits;
    BoardSound removed, lowered;
    BonusType bonus;
    ChipModelBase& (*make)(Chip& rootChip, const LayerRow& row, const LayerArgs& args);

    // Whether the layer matches by its own colour.
    constexpr bool IsColoured() const { return (traits & Trait::Coloured) == Trait::Coloured; }
};

const LayerRow& RowOf(LayerKind kind);
const LayerRow* FindPiece(std::string_view name); // "COGWHEEL"; null if there is no such piece
const LayerRow* FindCover(std::string_view name); // "ICE"; null if there is no such cover
