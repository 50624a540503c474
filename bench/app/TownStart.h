#pragma once
#include <string>

// Somebody who has mended half of the first town comes back. Shows how long he waits for the start screen, how much room the
// town's pictures take on the graphics card, and its slowest frame while he drags the map; answers whether all are good.
bool ShowTownStart(const std::string& program);
void PlayTownStart(const std::string& folder);          // once, in a process of its own
