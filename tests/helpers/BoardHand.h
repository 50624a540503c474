#pragma once
#include <set>
#include "match3/board/GameCore.h"
#include "tests/helpers/Hand.h"
#include "tutorial/TutorialMatch3.h"

// Plays any level by touches, like a person. It does what the level's lesson asks for; otherwise it makes the moves that help the goals
// most.
class BoardHand : public Hand {
public:
    enum class End { won, outOfMoves };
    End PlayBoard(bool badly = false); // plays until the win screen opens or the moves run out
    End PlayMoves(bool badly = false); // the same, but returns as soon as the level is won, before the fireworks

    static bool IsMyTurn();
    // Returns a good move, or with `badly` the one that helps least; empty if no move is possible.
    static std::optional<Move> ChooseMove(const GameCore& core, bool badly = false);
    void Play(const Move& move);
    void DoLesson(LessonStep step);
    std::set<std::pair<int, std::string>> taught; // finished steps of lessons: the level's number, and the step's `move`
};
