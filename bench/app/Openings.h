#pragma once
#include <string>

// The frames in which screens come up, each for the first time: their template is read, their pictures are unpacked.
bool ShowOpenings(const std::string& program);
void PlayOpenings();                                    // one round, for itself
