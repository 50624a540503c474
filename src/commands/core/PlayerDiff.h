#pragma once
#include "player/state/PlayerDto.h"

// Returns what changed between two states of the player, as RFC 6902 operations on their JSON, nulls included. Lists are compared
// index by index. Empty if nothing changed.
//
// The records themselves are compared, not their JSON, so that a command stays fast however large the save has grown.
std::string DiffPlayers(const PlayerDto& before, const PlayerDto& after);
