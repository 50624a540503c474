#pragma once

// Opens the gem fever event in town, with its whole rope of cards, and prints the slowest frame until all cards hang there. Returns
// whether it took less than 8 ms, without the graphics driver's share.
bool ShowGemFever();
