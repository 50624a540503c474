#pragma once
#include <string>
#include <vector>
#include "match3/levelfiles/LevelText.h"

// Each function returns lines for people: the place in the level's file, what is wrong, how to fix it.

// Finds errors in the level itself.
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
