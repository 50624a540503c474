#pragma once

// Swaps two big bombs on a full board and measures every frame until no piece moves any more. Prints the CPU time of the slowest
// frame, without the time in the graphics driver, and returns whether it was less than 2 ms.
bool ShowBusyCascade();
