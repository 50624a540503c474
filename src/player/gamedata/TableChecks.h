#pragma once
#include "player/gamedata/GameData.h"

// What is wrong in the tables, found before a player can find it. The build stops at the first fault.

struct TableFault {
    std::string file;
    int line = 0;                                      // 0: the table as a whole
    std::string column;
    std::string text;
    std::string ToString() const;                      // "buildings.csv:6: step2: material27 comes from building 8, …"
};

// `hasText`: does a text key exist? Without it the keys are not looked up.
std::vector<TableFault> CheckTables(const GameDataModel& model, const std::function<bool(const std::string& key)>& hasText = {});
