#pragma once
#include <vector>
#include "player/gamedata/Records.h"

// The members of a group, highest score first. A member's place is the number of the row, from 1.
using GroupTable = std::vector<CompetitionTableRow>;

namespace GroupTables {

// Sorts the others, keeping the order of equal scores, and inserts the player after at most `equalsBeforePlayer` members with the same
// score.
GroupTable WithPlayer(GroupTable others, const CompetitionTableRow& own, size_t equalsBeforePlayer);

int PlaceOf(const GroupTable& table, const std::string& userId); // 0: the user isn't in the table

}
