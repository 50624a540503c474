#pragma once
#include "player/state/PlayerDto.h"

// What changed between two states of the player, as RFC 6902 operations on their JSON, nulls included. Lists are compared
// place by place. Empty when nothing changed.
//
// The records themselves are compared, not their JSON: a command must not feel how long somebody has been playing.
std::string DiffPlayers(const PlayerDto& before, const PlayerDto& after);
