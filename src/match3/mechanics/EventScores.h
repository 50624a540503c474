#pragma once
#include <functional>
#include <map>
#include <vector>
#include "match3/board/BoardContext.h"
#include "match3/board/Match3Events.h"

class GameElementStatistics;

// Counts this level's scores for the running live events, shows a "+1" where they are earned, and writes them into the statistics
// after a win.
class TOM2Manager {
public:
    TOM2Manager(GameCore& core, DateTime now);
    void OnEvent(const Match3Event& event);
    std::map<int, int> GetActiveTOsScores() const; // by event id; shown when the moves run out

    struct Row; // defines what a kind of event counts
private:
    struct Scorer {
        BoardLiveEvent event;
        const Row* row;
    };
    int ScoreOf(const Scorer& scorer) const;
    void ShowIcon(const Scorer& scorer, Point pos, int count) const;
    void OnWin();
    GameCore& core;
    std::vector<Scorer> scorers;
};
