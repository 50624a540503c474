#pragma once
#include <string>

// How long a player looks at nothing: from the start of the process until the game's first picture can be read.

void PlayFirstFrame();                              // tells the seconds of this process; first of all in main
bool ShowFirstFrame(const std::string& program);    // starts it a few times with the word "first-frame"; is the quickest under half a second?
