#pragma once
#include "engine/Enums.h"

// Words that the board and the player share. Their values stand in levels, saves and server messages: never renumber.

enum class BoosterId { LINE, BOMB, LIGHTNING, ROCKET };                                // chosen before a level
ENUM_NAMES(BoosterId, LINE, BOMB, LIGHTNING, ROCKET)

enum class TrickId { hammer, pick, hand };                                             // used during a level
ENUM_NAMES(TrickId, hammer, pick, hand)

enum class LevelHardnessType { NORMAL, HARD, VERY_HARD, TUTOR };
ENUM_NAMES(LevelHardnessType, NORMAL, HARD, VERY_HARD, TUTOR)

enum class Match3GameResult { GameOn, PlayerWin, PlayerLose, PlayerExit };
ENUM_NAMES(Match3GameResult, GameOn, PlayerWin, PlayerLose, PlayerExit)

enum class EvtType {                                                                   // kinds of live events
    unsupported, chest, piggy, tournament, bracelet, firstTry, segmentOffer, levelOfTheDay, happyTimes, gemFever, gemRiver,
    hourCompetition, boatRace
};
ENUM_NAMES(EvtType, unsupported, chest, piggy, tournament, bracelet, firstTry, segmentOffer, levelOfTheDay, happyTimes, gemFever,
           gemRiver, hourCompetition, boatRace)

// What the competitions count.
enum class TournamentTarget { redGem, bombBonus, rocketBonus, lineBonus, allBonuses, rainbowGem, specialGem };
ENUM_NAMES(TournamentTarget, redGem, bombBonus, rocketBonus, lineBonus, allBonuses, rainbowGem, specialGem)

enum class BraceletTarget { redGem = 1, greenGem, darkBlueGem, yellowGem, orangeGem, blueGem, purpleGem };
ENUM_NAMES(BraceletTarget, redGem, greenGem, darkBlueGem, yellowGem, orangeGem, blueGem, purpleGem)

enum class HourCompetitionType { rainbowRush, rainingHearts };
ENUM_NAMES(HourCompetitionType, rainbowRush, rainingHearts)
