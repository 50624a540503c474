#pragma once
#include "foundation/Random.h"
#include "match3/board/HeadlessGame.h"

// Two simulated players. Both estimate a move by the cells that it hits, without playing it out, and ignore how many moves are left.
enum class Bot {
    casual, // plays the best match, like the hint; among equal ones, the one that helps the open goals most
    skilled // prefers moves that help the goals or make bonuses; swaps bonuses with each other
};

Move ChooseMove(Bot bot, const GameCore& core, IRandom& ties, const std::vector<Move>& possible);
// Estimates the work left for the open goals, as players see it: the hits that layers and turf still need, and the steps that
// ladybugs, the fox and birds still have to make.
int WorkLeft(const GameCore& core);
void PlayMove(HeadlessGame& game, const Move& move);
