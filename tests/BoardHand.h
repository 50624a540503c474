#pragma once
#include <set>
#include "match3/board/GameCore.h"
#include "tests/Hand.h"
#include "tutorial/TutorialMatch3.h"

// A hand that can play any level. It does what the lessons ask for; otherwise it makes the moves that help the goals most.
class BoardHand : public Hand {
public:
    enum class End { won, outOfMoves };
    End PlayBoard(bool badly = false);                  // until the win screen or the end of the moves
    End PlayMoves(bool badly = false);                  // until the winning move is made and the fireworks begin

    static bool IsMyTurn();
    static std::optional<Move> ChooseMove(const GameCore& core, bool badly = false);      // a good one; `badly`: the one that helps least
    void Play(const Move& move);
    void DoLesson(LessonStep step);
    std::set<std::pair<int, std::string>> taught;       // finished steps of lessons: the level, and what was to be done
};
