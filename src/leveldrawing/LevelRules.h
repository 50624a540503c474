#pragma once
#include <optional>
#include <string>
#include <vector>
#include "match3/board/LevelStructure.h"

// A mistake in a level: players couldn't win it, or something in it wouldn't work.
struct LevelFault {
    std::optional<Point> cell;   // the cell of the board that it is about; empty: the whole level
    std::string text;            // what is wrong, and how to fix it
    std::string Message() const; // "row 3, cell 4: turf in a hole; remove it"
};

// hasLesson: the level has a tutorial. Only such a level may have a seed.
std::vector<LevelFault> FaultsOf(const LevelStructure& level, bool hasLesson);

// Returns the goal as a level file names it, without the amount: "TILE", "COLOR B".
std::string GoalName(const LevelTaskData& goal);
