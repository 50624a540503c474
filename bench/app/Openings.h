#pragma once
#include <string>

// Measures the frames in which screens open for the first time, when their templates are read and their pictures unpacked. Returns
// whether the slowest is within its limit.
bool ShowOpenings(const std::string& program);
void PlayOpenings(); // plays one round; ShowOpenings runs it in a new process
