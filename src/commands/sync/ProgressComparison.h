#pragma once
#include "commands/sync/SyncService.h"

class Player;

// Compares the player's state on this device (`here`) with the one on the game server (`there`).

bool HasSameProgress(const Player& here, const Player& there); // whatever the ids of the two states are

// Whether the server's state lacks progress that was made here. That state may come from an old backup, or another device may have
// saved other progress.
bool ServerLacksProgress(const Player& here, const Player& there, const ServerAnswers& lastAnswers);

// Whether applying the journal to the server's state results in this device's state, so that the server only has to receive the
// journal. The server has the entries up to `arrived`, and maybe some later ones, if one of its answers was lost.
bool IsAheadOf(const Player& here, const Player& there, int64_t arrived);
