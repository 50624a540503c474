#pragma once
#include "match3/pieces/Chip.h"

enum class CellState { LOCK_FROM_FALL_IN_ME, LOCK_FROM_FALL_FROM_ME, VALID_FOR_JAM_SPREAD, VALID_FOR_TILE_DESTROY };

// A cell of the board, with the piece in it.
class Cell {
public:
    explicit Cell(Point pos) : Pos(pos) {}

    const Point Pos;
    class Chip* Chip = nullptr;
    bool HasSlowFallFromMeNow = false; // a piece is slowly falling out of this cell

    // States are counted, because several processes can set the same one at the same time.
    void AddState(CellState state) { ++states[static_cast<int>(state)]; }
    bool RemoveState(CellState state) { // false: the state wasn't set
        int& count = states[static_cast<int>(state)];
        if (count == 0) return false;
        --count;
        return true;
    }
    bool ContainsState(CellState state) const { return states[static_cast<int>(state)] > 0; }

    bool CanFallFromMeNow() const { return Chip && Chip->CanFallNow() && !ContainsState(CellState::LOCK_FROM_FALL_FROM_ME); }
    bool CanFallInMeNow() const { return !Chip && !ContainsState(CellState::LOCK_FROM_FALL_IN_ME); }
    void AddTo(BoardHash& hash) const;

private:
    int states[4] = {};
};
