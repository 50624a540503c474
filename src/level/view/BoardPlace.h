#pragma once
#include "match3/board/Grid.h"

// The layout of the board and its two cards, which show the moves, goals and tricks. The cards are beside the board, or above and
// below it if that makes the board clearly larger.
struct BoardPlace {
    static constexpr float rim = 22; // width of the board's frame, beyond the cells
    bool isTall = false;
    Vec2 half; // half the board's size, frame included
    Vec2 room; // the space that board and cards need together; see Canvas::room

    static BoardPlace Of(const Grid& board); // for the window's current size
};
