#pragma once
#include "match3/board/GameStatistics.h"

// The numbers of one test game that a designer has played in the editor.
struct GameStatsRow {
    explicit GameStatsRow(const GameStatistics& played)
        : levelNum(played.Level().LevelId),
          levelVersion(played.Level().Version),
          eventId(played.Level().GroupId),
          result(played.gameResultState),
          turnsDefined(played.Level().MovesCount),
          turnsMade(played.turnsMade),
          turnsLeft(played.turnsLeft),
          turnsContinued(played.turnsContinued),
          started(played.started),
          finished(played.finished),
          time(result == Match3GameResult::PlayerWin ? static_cast<float>((finished - started).TotalMinutes()) : 0) {}

    int levelNum, levelVersion, eventId;
    Match3GameResult result;
    int turnsDefined, turnsMade, turnsLeft, turnsContinued;
    DateTime started, finished; // UTC
    float time;                 // minutes; 0 unless the level was won
};
