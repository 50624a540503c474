#pragma once
#include "tools/levels/Campaign.h"

// The program's commands. They return false if something is wrong.
bool Check(Campaign::Range range, bool isSingle, bool onlyRules, int games);
bool Tune(Campaign::Range range, int games);
bool Draft(Campaign::Range range, int games);
bool Pack(const std::string& folder);
bool Record(int number);
bool Take(int number, const std::string& file);
bool Roundtrip(int drawings);
bool Sheet(Campaign::Range range, const std::string& file);
