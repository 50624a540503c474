#pragma once
#include <string>
#include <vector>
#include "match3/board/LevelText.h"

// As its line says it, without the amount: "TILE", "COLOR B".
std::string GoalName(const LevelTaskData& goal);

// What a level must obey whoever plays it. Each fault is a line: place, what is wrong, what would be right.
std::vector<std::string> FaultsOf(int number, const CampaignLevel& level);

// A campaign needs change: motifs rest for a while, and neighbours differ. Only files before this one are read.
std::vector<std::string> SamenessOf(int number, const CampaignLevel& level);

// Whether the bots find it as hard as it should be, and alive.
std::vector<std::string> PlayFaultsOf(int number, const CampaignLevel& level, int games);

// Nothing is asked of a player before the lesson that explains it.
std::vector<std::string> UntaughtIn(int number, const CampaignLevel& level);

// The lesson's moves work whatever falls in and whatever boosters the player begins with.
std::vector<std::string> LessonFaultsOf(int number, const CampaignLevel& level);

// A level should open with something to do: of 20 boards, how many offer three moves or more.
constexpr int openingBoards = 20, livelyBoards = 18;
int CountLively(const LevelStructure& record);
