#pragma once

// Plays for an hour in one run of the game and opens everything that the town offers. Returns true if the game
// needs hardly more memory at the end than after the first quarter of the hour.
bool ShowLongPlay();
