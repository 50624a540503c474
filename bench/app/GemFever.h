#pragma once

// Opens the popup of the gem fever event in town. Prints the CPU time of the slowest frame while the popup and its cards appear,
// and returns whether it was less than 8 ms.
bool ShowGemFever();
