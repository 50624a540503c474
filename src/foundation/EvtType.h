#pragma once
#include "engine/Enums.h"

// The types of live events, and what they count. Their values are stored in levels, saves and server messages: never renumber
// them. A header that only passes an EvtType on should declare it (enum class EvtType;) instead of including this file, so that a
// new type recompiles little.

// clang-format off
enum class EvtType {
    unsupported, chest, piggy, tournament, bracelet, firstTry, segmentOffer, levelOfTheDay, happyTimes, gemFever, gemRiver,
    hourCompetition, boatRace
};
// clang-format on
ENUM_NAMES(EvtType, unsupported, chest, piggy, tournament, bracelet, firstTry, segmentOffer, levelOfTheDay, happyTimes, gemFever, gemRiver,
           hourCompetition, boatRace)

// The things that competitions count.
enum class TournamentTarget { redGem, bombBonus, rocketBonus, lineBonus, allBonuses, rainbowGem, specialGem };
ENUM_NAMES(TournamentTarget, redGem, bombBonus, rocketBonus, lineBonus, allBonuses, rainbowGem, specialGem)

enum class BraceletTarget { redGem = 1, greenGem, darkBlueGem, yellowGem, orangeGem, blueGem, purpleGem };
ENUM_NAMES(BraceletTarget, redGem, greenGem, darkBlueGem, yellowGem, orangeGem, blueGem, purpleGem)

enum class HourCompetitionType { rainbowRush, rainingHearts };
ENUM_NAMES(HourCompetitionType, rainbowRush, rainingHearts)
