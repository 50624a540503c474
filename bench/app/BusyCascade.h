#pragma once

// Swaps two big bombs on a full board and prints the slowest frame until the board rests, without the graphics driver's share. Returns
// whether that frame took less than 2 ms.
bool ShowBusyCascade();
