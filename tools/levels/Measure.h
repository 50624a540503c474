#pragma once
#include <functional>
#include "tools/levels/Bots.h"
#include "tools/levels/Campaign.h"

// How many moves a bot needs, and what it sees meanwhile. One run tells the share of wins for every number of moves.
struct Measured {
    static constexpr int longest = 80;                  // moves; whoever isn't done by then has lost
    std::vector<int> needed;                            // sorted; longest + 1: never done
    std::vector<int> played;                            // of each game that got done
    int reshuffles = 0;
    int dead = 0;                                     // games that ended with moves left: none was possible, and no reshuffle found one
    int blindStarts = 0;                                // games whose first board offers no match, only bonuses to tap

    std::vector<int> standstills;                       // of each game: the most moves in a row that brought no goal nearer
    std::vector<int> earlyGoals;                        // of each goal: games in which it was done long before the others
    int moves = 0, offered = 0;                         // made in all games, and among how many

    double Rate(int moves) const;                       // per cent won with so many
};
// areSame: every game is the level's own, and only the bot's ties differ.
Measured Measure(const LevelStructure& level, Bot bot, int games, bool areSame = false);

// The moves that bring a level nearest to the middle of its band.
constexpr int fewestMoves = 10, mostMoves = 40;
int BestMoves(const Measured& games, const Campaign::Band& band);

// Runs jobs in worker processes (a process holds one level at a time) and answers their texts in order.
std::vector<std::string> InParallel(size_t jobs, const std::function<std::string(size_t)>& run);
