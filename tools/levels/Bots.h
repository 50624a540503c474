#pragma once
#include "foundation/Random.h"
#include "match3/moves/HeadlessGame.h"

// Two players who never look at the moves left. Both estimate a move from the cells that it hits; nothing is played out.
enum class Bot {
    casual,             // the best match, as the hint has it; of equal ones that which touches most of an open goal
    skilled             // what helps the goals and makes bonuses; swaps two bonuses together
};

Move ChooseMove(Bot bot, const GameCore& core, IRandom& ties, const std::vector<Move>& possible);
// All that a player sees undone for the open goals: cracks, layers, the steps of a ladybug, a fox and a bird.
int WorkLeft(const GameCore& core);
void PlayMove(HeadlessGame& game, const Move& move);
