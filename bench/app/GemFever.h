#pragma once

// Opens gem fever in town, with its whole rope of cards, and shows the slowest frame until all of them hang there. Answers whether
// that took less than 8 ms. The graphics driver's share doesn't count.
bool ShowGemFever();
