#pragma once
#include <set>
#include "match3/board/GameCore.h"
#include "tests/Hand.h"
#include "tutorial/TutorialMatch3.h"

// A hand that plays any level: it does what the lessons ask for, and then what helps the goals.
class BoardHand : public Hand {
public:
    enum class End { won, outOfMoves };
    End PlayBoard(bool badly = false);                  // until the win screen or the end of the moves
    End PlayMoves(bool badly = false);                  // until the move that wins is made, and the fireworks begin

    static bool IsMyTurn();
    static std::optional<Move> ChooseMove(const GameCore& core, bool badly = false);      // a good one, or what helps least
    void Play(const Move& move);
    void DoLesson(LessonStep step);
    std::set<std::pair<int, std::string>> taught;       // steps of lessons: level, what was to be done
};
