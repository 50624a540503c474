#pragma once
#include "engine/Enums.h"

// Enums that the board and the player's state share. Their values are stored in levels, saves and server messages: never renumber them.

enum class BoosterId { LINE, BOMB, LIGHTNING, ROCKET }; // the player chooses them before a level
ENUM_NAMES(BoosterId, LINE, BOMB, LIGHTNING, ROCKET)

enum class TrickId { hammer, pick, hand }; // the player uses them during a level
ENUM_NAMES(TrickId, hammer, pick, hand)

enum class LevelHardnessType { NORMAL, HARD, VERY_HARD, TUTOR };
ENUM_NAMES(LevelHardnessType, NORMAL, HARD, VERY_HARD, TUTOR)

enum class Match3GameResult { GameOn, PlayerWin, PlayerLose, PlayerExit };
ENUM_NAMES(Match3GameResult, GameOn, PlayerWin, PlayerLose, PlayerExit)
