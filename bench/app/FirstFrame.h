#pragma once
#include <string>

// How long a player looks at nothing: from the start of the process until the game's first picture can be read;
// and how long until there is something to press.

// Tells both for this process, in seconds; first of all in main. With a player's folder only the first.
void PlayFirstFrame(const std::string& folder);
void PlayBareWindow();                                  // the same for a window without a game: that is the machine's part
// Starts them in turn with the words "first-frame" and "bare-window"; are the quickest within their limits?
bool ShowFirstFrame(const std::string& program);
