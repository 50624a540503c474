#pragma once
#include <string>
#include "match3/board/Grid.h"

// The board as text for command-line programs, tests and debugging: one line for each row, cells separated by a space.
// R G B Y O E P are plain pieces, # is a hole, ~ water, . an empty cell; "Y+ICE1" is a yellow piece under ice.
namespace BoardText {
std::string Of(const Chip& chip);
std::string Of(const GameCore& core);
}
