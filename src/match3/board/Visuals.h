#pragma once
#include <string>
#include <vector>
#include "foundation/GameEnums.h"
#include "match3/board/Point.h"

struct BooleanSides { // the sides on which the hand trick can swap a piece
    bool left = false, top = false, right = false, bottom = false;
};

// How the picture of a destroyed layer disappears: immediately, because an effect or a flight replaces it, or by shrinking.
enum class DestroyVisualType { IMMIDIATE, SHRINK };

// A visible change of the board, as plain data. Pieces and layers are identified by numbers that are unique in a level, so that a
// view can still refer to them when they have left the board. Each kind sets only the members that the view needs for it.
struct Visual {
    // clang-format off
    enum class Kind {
        // pieces
        fall, teleport, born, swap, bounce, jump, foxBumps, foxEntersDen, shuffle, merge, replace, removeChip, squash, web,
        // layers of pieces
        destroyLayer, weakenLayer, openSack, shake,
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
    int frames = 0;                         // duration
    int chip = 0, layer = 0, otherChip = 0; // numbers of the pieces and of the layer; 0: none
    Point from, to;
    float delay = 0;      // seconds until it begins
    std::string effect{}; // resource path
    std::vector<Point> cells{};
    std::vector<int> pieces{};

    // Each member below is only for the kinds that its comment names.
    bool isSlow = false;                 // fall: it starts from rest, so it accelerates
    DestroyVisualType destroyType{};     // destroyLayer
    bool isEmpty = false;                // openSack: the sack contains nothing
    bool isUpright = false;              // blast: drawn along a column, not along a row
    bool makesBonus = false;             // beam: its piece becomes a bonus
    bool isInFront = false;              // score: its icon is drawn in front of another event's icon
    bool isDragged = false;              // swapByHand: by a drag, not by two taps
    BooleanSides arrows{};               // aimHand: where the hand can swap the piece
    TrickId tool{};                      // strike: the hammer or the pick
    BonusType luggage = BonusType::NONE; // plane (it looks like a rocket): the bonus that it carries
    Direction growsFrom{};               // growIvy: the direction from the new patch to the one that it grows from
    size_t goal = 0;                     // collect: index of the goal
    int count = 0;                       // score, coins: how many
};

// Draws the board. A view receives each Visual and can read the level, but must not change anything.
class BoardViews {
public:
    virtual ~BoardViews() = default;
    virtual void Show(const Visual& visual) = 0;
};
