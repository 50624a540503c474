#pragma once

// An hour of play in one run of the game, through all that the town opens: does it need more and more memory?
bool ShowLongPlay();
