#pragma once
#include "engine/Enums.h"

// The kinds of live events, and what they count. Their values stand in levels, saves and server messages: never renumber.
// A header that only passes one of them on declares it (enum class EvtType;), so that a new kind compiles little.

// clang-format off
enum class EvtType {                                                                   // kinds of live events
    unsupported, chest, piggy, tournament, bracelet, firstTry, segmentOffer, levelOfTheDay, happyTimes, gemFever, gemRiver,
    hourCompetition, boatRace
};
// clang-format on
ENUM_NAMES(EvtType, unsupported, chest, piggy, tournament, bracelet, firstTry, segmentOffer, levelOfTheDay, happyTimes, gemFever, gemRiver,
           hourCompetition, boatRace)

// What the competitions count.
enum class TournamentTarget { redGem, bombBonus, rocketBonus, lineBonus, allBonuses, rainbowGem, specialGem };
ENUM_NAMES(TournamentTarget, redGem, bombBonus, rocketBonus, lineBonus, allBonuses, rainbowGem, specialGem)

enum class BraceletTarget { redGem = 1, greenGem, darkBlueGem, yellowGem, orangeGem, blueGem, purpleGem };
ENUM_NAMES(BraceletTarget, redGem, greenGem, darkBlueGem, yellowGem, orangeGem, blueGem, purpleGem)

enum class HourCompetitionType { rainbowRush, rainingHearts };
ENUM_NAMES(HourCompetitionType, rainbowRush, rainingHearts)
