#pragma once
#include <string_view>
#include <vector>
#include "match3/board/BoardEnums.h"
#include "match3/board/Point.h"

class BoardHash;
class Chip;
class GameCore;
enum class PlaneActivateReason;

// Where a plane flies to help a goal. Each goal has one of these: groups of filters, the best first, tried in a random order
// that lasts from one plane to the next.
class PlaneTargetSelector {
public:
    struct Filter;
    // The groups as the goal's row writes them (GoalTable.h).
    explicit PlaneTargetSelector(std::string_view groups, ChipColor color = ChipColor::NONE, BonusType bonus = BonusType::NONE);

    // Draws: 1 for the chance to begin with the best group; for each group its shuffle; for each filter tried that of its candidates.
    Chip* GetPetardTarget(GameCore& core, Point startPos, const std::vector<Point>& excludes, PlaneActivateReason why, bool uberPlane);
    void AddTo(BoardHash& hash) const;

    const ChipColor desiredColor;
    const BonusType desiredBonus;

private:
    using Group = std::vector<const Filter*>;
    std::vector<Group> groups, groupsOffJam;            // the second for planes that spread jam, but start without
};
