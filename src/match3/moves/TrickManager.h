#pragma once
#include "foundation/GameEnums.h"
#include "match3/board/Point.h"

class GameCore;

// The three tricks of a level: the hammer hits a cell and its four neighbours, the pick hits one cell, the hand swaps two
// neighbours. Each costs one of the player's items, and none costs a move.
class TrickManager {
public:
    explicit TrickManager(GameCore& core) : core(core) {}

    // Call it when the trick's button is clicked: selects or cancels the trick, or offers to buy one.
    void OnTrickClicked(TrickId id);
    void CancelUseTrickMode();
    bool IsInTrickMode() const { return state == State::HINT; }

    bool CanUseTrickHammerOnPos(Point pos) const;
    bool CanUseTrickPickOnPos(Point pos) const;
    bool CanUseTrickHandOnPos(Point pos) const;
    bool CanUseTrickHandBetween(Point pos, Point neighbour) const;

    void UseSimpleTrick(TrickId id, Point pos);
    void TrickHand_OnFirstClick(Point pos);
    void TrickHand_OnSecondClick(Point pos1, Point pos2);
    void TrickHand_OnSwap(Point pos1, Point pos2); // swaps two pieces by a drag instead of two taps

private:
    void Leave(bool keepHand);
    bool Spend(TrickId id);
    void UseTrickHand(Point pos1, Point pos2, bool singleAction);
    GameCore& core;
    enum class State { NONE, HINT, CANCELLING } state = State::NONE;
    Point hand = Point::NaN(); // for the hand trick: the cell of the piece that the hand holds
};
