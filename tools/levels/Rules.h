#pragma once
#include <string>
#include <vector>
#include "match3/board/LevelText.h"

// Returns the goal as a level file names it, without the amount: "TILE", "COLOR B".
std::string GoalName(const LevelTaskData& goal);

// Finds errors in the level itself. Each is a line: the place, what is wrong, how to fix it.
std::vector<std::string> FaultsOf(int number, const CampaignLevel& level);

// Finds earlier levels that are too similar: a motif mustn't be repeated too soon, and neighbouring levels must differ. Reads only the
// files of levels before this one.
std::vector<std::string> SamenessOf(int number, const CampaignLevel& level);

// Lets the bots play, and finds out whether the level is as hard as it should be, and not dull.
std::vector<std::string> PlayFaultsOf(int number, const CampaignLevel& level, int games);

// Finds pieces and goals that appear before the lesson that explains them.
std::vector<std::string> UntaughtIn(int number, const CampaignLevel& level);

// Checks that the moves of a lesson work with any random pieces and any boosters with which players can start.
std::vector<std::string> LessonFaultsOf(int number, const CampaignLevel& level);

// Returns how many of 20 opening boards offer at least three moves. In a good level, at least `livelyBoards` of them do.
constexpr int openingBoards = 20, livelyBoards = 18;
int CountLively(const LevelStructure& record);
