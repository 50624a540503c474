#pragma once
#include "player/gamedata/Records.h"

// The members of a group, highest score first. Somebody's place is the number of their row, from 1.
using GroupTable = std::vector<CompetitionTableRow>;

namespace GroupTables {

// Sorts the others and lays the player among them: behind at most `behindEquals` of those who have the same score. The others
// keep their order where scores are equal.
GroupTable WithPlayer(GroupTable others, const CompetitionTableRow& own, size_t behindEquals);

int PlaceOf(const GroupTable& table, const std::string& userId);           // 0: not in it

}
