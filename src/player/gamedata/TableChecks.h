#pragma once
#include "player/gamedata/GameData.h"

// Finds mistakes in the tables before a player can. The build fails if there are any.

struct TableFault {
    std::string file;
    int line = 0; // 0: the fault concerns the whole table
    std::string column;
    std::string text;
    std::string ToString() const; // "buildings.csv:6: step2: material27 comes from building 8, …"
};

// `hasText` tells whether a text key exists. Without it, text keys aren't checked.
std::vector<TableFault> CheckTables(const GameDataModel& model, const std::function<bool(const std::string& key)>& hasText = {});
