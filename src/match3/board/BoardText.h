#pragma once
#include <string>
#include "match3/board/Grid.h"

// The board as text, for the programs, the tests and whoever looks for a fault: a row a line, cells parted by a blank.
// R G B Y O E P are plain pieces, # is a hole, ~ water, . an empty cell; "Y+ICE1" is a yellow piece under ice.
namespace BoardText {
std::string Of(const Chip& chip);
std::string Of(const GameCore& core);
}
