#pragma once

// Opens the gem fever event in town, with its whole rope of cards. Prints the slowest frame until all cards hang on the rope,
// without the graphics driver's share, and returns whether it took less than 8 ms.
bool ShowGemFever();
