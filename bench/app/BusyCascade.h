#pragma once

// Swaps two big bombs on a full board and shows its slowest frame until the board rests, drawn into a tiny window so that the
// rasteriser has next to nothing to do. Answers whether that took less than 4 ms. An open window is needed.
bool ShowBusyCascade();
