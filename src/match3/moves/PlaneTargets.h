#pragma once
#include <string_view>
#include <vector>
#include "match3/board/BoardEnums.h"
#include "match3/board/Point.h"

class BoardHash;
class Chip;
class GameCore;
enum class PlaneActivateReason;

// Chooses where a rocket ("plane" in the code) flies to help a goal. Each goal has its own selector: groups of filters, the best group
// first. The filters of a group are tried in random order: each rocket shuffles the order that the previous one has left.
class PlaneTargetSelector {
public:
    struct Filter;
    // The groups are written as in GoalTable.h.
    explicit PlaneTargetSelector(std::string_view groups, ChipColor color = ChipColor::NONE, BonusType bonus = BonusType::NONE);

    // Returns the piece to which a rocket flies; null if there is none. The first random number decides whether the best group is
    // tried first. The next ones shuffle the filters of a group before it is tried, and the pieces that match a filter.
    Chip* GetPetardTarget(GameCore& core, Point startPos, const std::vector<Point>& excludes, PlaneActivateReason why, bool uberPlane);
    void AddTo(BoardHash& hash) const;

    const ChipColor desiredColor;
    const BonusType desiredBonus;

private:
    using Group = std::vector<const Filter*>;
    std::vector<Group> groups, groupsOffJam; // groupsOffJam: for the jam goal, if the rocket starts in a cell without jam
};
