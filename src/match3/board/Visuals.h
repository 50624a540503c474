#pragma once
#include <string>
#include <vector>
#include "foundation/GameEnums.h"
#include "match3/board/Point.h"

struct BooleanSides {                           // neighbours that the hand can swap with
    bool left = false, top = false, right = false, bottom = false;
};

// A visible change of the board, as plain data. Pieces and layers are identified by numbers that are unique in a level, so that a
// view can still refer to them when they have left the board. Each kind sets only the members that the view needs for it.
struct Visual {
    // clang-format off
    enum class Kind {
        // pieces
        fall, teleport, born, swap, bounce, jump, foxBumps, foxEntersDen, shuffle, merge, replace, removeChip, squash, web,
        // their layers
        destroyLayer, weakenLayer, openBag, shake,
        // cells
        glow, jam, tile, wall, growIvy, removeIvy, water, flower, undertile,
        // effects and marks over the board
        blast, beam, plane, key, paw, feather, score, select, hint, hideHint,
        // tricks
        strike, aimHand, swapByHand, releaseHand,
        // what the cards beside the board show
        collect, coins, addMoves, spendMove
    } kind;
    // clang-format on
    int frames = 0;                             // duration
    int chip = 0, layer = 0, otherChip = 0;     // numbers; 0: none
    Point from, to;
    ChipColor color = ChipColor::NONE;
    float delay = 0;                            // seconds until it begins
    std::string effect{};                       // resource path
    std::vector<Point> cells{};
    std::vector<int> pieces{};

    // Only for the kinds named here
    bool isSlow = false;                        // fall: it starts from rest, so it accelerates
    bool isCollected = false;                   // destroyLayer: it flies to a goal
    bool isEmpty = false;                       // openBag
    bool isUpright = false;                     // blast: along a column
    bool makesBonus = false;                    // beam
    bool isInFront = false;                     // score: in front of another event's picture
    bool isDragged = false;                     // swapByHand: by a drag, not by two taps
    BooleanSides arrows{};                      // aimHand
    TrickId tool{};                             // strike: the hammer or the pick
    BonusType luggage = BonusType::NONE;        // plane
    Direction growsFrom{};                      // growIvy: the side of the patch that it comes from
    size_t goal = 0;                            // collect: its index
    int count = 0;                              // score, coins
};

// Draws the board. A view reads the level and these messages, and changes nothing.
class BoardViews {
public:
    virtual ~BoardViews() = default;
    virtual void Show(const Visual& visual) = 0;
};
