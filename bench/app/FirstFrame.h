#pragma once
#include <string>

// How long a player waits: from the start of the process until the game's first frame can be read back, and from then until a button can
// be pressed.

// Prints the time until the first frame, and the time from then until the first button, in seconds. `Bench` calls it before
// anything else. With a player's folder, only the time until the first frame is measured.
void PlayFirstFrame(const std::string& folder);
void PlayBareWindow(); // the same for an empty window: the time that the machine always needs
// Starts `program` several times with "first-frame" and "bare-window" in turn. Returns whether the fastest runs are within their limits.
bool ShowFirstFrame(const std::string& program);
