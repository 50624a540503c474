#include "competitions/GroupTable.h"
#include <algorithm>

GroupTable GroupTables::WithPlayer(GroupTable others, const CompetitionTableRow& own, size_t equalsBeforePlayer) {
    std::erase_if(others, [&](const CompetitionTableRow& row) { return row.userId == own.userId; });
    std::ranges::stable_sort(others, std::greater(), &CompetitionTableRow::score);
    auto place = std::ranges::find_if(others, [&](const CompetitionTableRow& row) { return row.score <= own.score; });
    while (place != others.end() && place->score == own.score && equalsBeforePlayer-- > 0) ++place;
    others.insert(place, own);
    return others;
}

int GroupTables::PlaceOf(const GroupTable& table, const std::string& userId) {
    const auto row = std::ranges::find(table, userId, &CompetitionTableRow::userId);
    return row == table.end() ? 0 : static_cast<int>(row - table.begin()) + 1;
}
