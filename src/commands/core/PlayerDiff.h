#pragma once
#include "player/state/PlayerDto.h"

// Returns what changed between two states of the player, as RFC 6902 operations on their JSON, nulls included. Lists are compared
// index by index. Empty if nothing changed.
//
// With a game server, this runs after every command, so it has to be fast even for a large save. Therefore it compares the
// records themselves, and writes JSON only for the differences.
std::string DiffPlayers(const PlayerDto& before, const PlayerDto& after);
