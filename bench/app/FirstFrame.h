#pragma once

// How long a player looks at nothing: from the start of this process until the game's first picture can be read. Answers
// whether that took less than half a second. Call it first in main.
bool ShowFirstFrame();
