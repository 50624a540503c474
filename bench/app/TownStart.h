#pragma once
#include <string>

// A player who has restored a quarter of the first town comes back. Prints how long the start screen takes to appear, how much GPU
// memory the town's pictures need, and the slowest frame while the map is dragged. Returns whether all three are within their limits.
bool ShowTownStart(const std::string& program);
void PlayTownStart(const std::string& folder); // measures once; ShowTownStart runs it in a new process
