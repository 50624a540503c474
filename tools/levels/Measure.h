#pragma once
#include <functional>
#include "tools/levels/Bots.h"
#include "tools/levels/Campaign.h"

// The results of a series of games played by a bot. The bot may make up to `longest` moves in each game, so Rate can calculate
// afterwards how many games would be won with fewer moves.
struct Measured {
    static constexpr int longest = 80; // moves; a game that needs more is lost
    std::vector<int> needed;           // moves for each game, sorted; longest + 1: the goals weren't reached
    std::vector<int> played;           // moves made in each game that reached its goals
    int reshuffles = 0;
    int dead = 0;        // games that ended early: no move was possible, and reshuffling failed
    int blindStarts = 0; // games whose first board offers no match, only bonuses to tap

    std::vector<int> standstills; // for each game: the most moves in a row that brought no goal nearer
    std::vector<int> earlyGoals;  // for each goal: games in which it was reached long before the others
    // Totals of all games: `moves` counts the moves made, `offered` adds up how many moves were possible each time.
    int moves = 0, offered = 0;

    double Rate(int moves) const; // per cent of games won with this number of moves
};
// areSame: all games use the level's own seed; only the bot's choice between equal moves differs.
Measured Measure(const LevelStructure& level, Bot bot, int games, bool areSame = false);

constexpr int fewestMoves = 10, mostMoves = 40;
// Returns the number of moves with which the share of won games is nearest to the middle of the planned range.
int BestMoves(const Measured& games, const Campaign::Band& band);

// Runs jobs in worker processes (a process can hold only one level at a time) and returns their texts in the order of the jobs.
std::vector<std::string> InParallel(size_t jobs, const std::function<std::string(size_t)>& run);
