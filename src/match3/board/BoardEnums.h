#pragma once
#include "engine/Enums.h"
#include "match3/mechanics/GoalTable.h"
#include "match3/pieces/LayerTable.h"

// Enums of the board. Their values are stored in levels and saves: never renumber them.

enum class ChipColor { NONE = -1, RED, GREEN, BLUE, YELLOW, ORANGE, EMERALD, PINK };
ENUM_NAMES(ChipColor, NONE, RED, GREEN, BLUE, YELLOW, ORANGE, EMERALD, PINK)
constexpr int colorCount = 7;

// Players call LINE_H and LINE_V arrows, LIGHTNING a rainbow, and PLANE a rocket. Comments use these words, too.
enum class BonusType { NONE = 100, LINE_H, LINE_V, BOMB, LIGHTNING, PLANE, BIG_BOMB };
ENUM_NAMES(BonusType, NONE, LINE_H, LINE_V, BOMB, LIGHTNING, PLANE, BIG_BOMB)

enum class Direction { DOWN, LEFT, TOP, RIGHT, TOPLEFT, TOPRIGHT, DOWNLEFT, DOWNRIGHT };
ENUM_NAMES(Direction, DOWN, LEFT, TOP, RIGHT, TOPLEFT, TOPRIGHT, DOWNLEFT, DOWNRIGHT)

enum class Orientation { HORIZONTAL = 1, VERTICAL = 2, BOTH = 3 }; // flags

enum class Match3GameReason { Common, LevelEditor, Replay, LevelOfTheDayEvent };
ENUM_NAMES(Match3GameReason, Common, LevelEditor, Replay, LevelOfTheDayEvent)

enum class DefeatReason { NO_TURNS, NO_AVAILABLE_MOVES };
ENUM_NAMES(DefeatReason, NO_TURNS, NO_AVAILABLE_MOVES)
