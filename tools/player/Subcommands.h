#pragma once
#include <string>
#include <vector>

// What the program `player` can do. Each answers the exit code; an error that it throws is printed and ends with code 1.

using Arguments = std::vector<std::string>;

int ShowSave(const Arguments& arguments);
int CheckTableFiles(const Arguments& arguments);
int PlayDay(const Arguments& arguments);
int KillDays(const Arguments& arguments);
