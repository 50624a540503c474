#pragma once

// Plays for an hour in one run of the game and opens everything that the town offers. Returns whether the use of memory hardly
// grows.
bool ShowLongPlay();
