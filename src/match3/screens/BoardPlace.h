#pragma once
#include "match3/board/Grid.h"

// How the board shares the window with its cards: they stand beside it, or above and below it where all of it becomes clearly larger so.
struct BoardPlace {
    static constexpr float rim = 22;                    // its frame, beyond the cells
    bool isTall = false;
    Vec2 half;                                          // from the middle of the board to the outer edge of its frame
    Vec2 room;                                          // that it needs with its cards, see Canvas::room

    static BoardPlace Of(const Grid& board);            // in the window as it is now
};
