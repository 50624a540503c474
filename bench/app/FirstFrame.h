#pragma once
#include <string>

// How long a player looks at nothing: from the start of the process until the game's first picture can be read;
// and how long until there is something to press.

void PlayFirstFrame();                              // tells both for this process, in seconds; first of all in main
bool ShowFirstFrame(const std::string& program);    // starts it a few times with the word "first-frame"; are the quickest within their limits?
