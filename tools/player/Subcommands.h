#pragma once
#include <string>
#include <vector>

// The subcommands of the program `player`. They return the exit code. If a subcommand throws an error, the error is printed and
// the exit code is 1.

using Arguments = std::vector<std::string>;

int ShowSave(const Arguments& arguments);
int CheckTableFiles(const Arguments& arguments);
int PlayDay(const Arguments& arguments);
int KillDays(const Arguments& arguments);
