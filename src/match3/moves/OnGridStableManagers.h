#pragma once
#include "match3/board/LogicProcess.h"
#include "match3/mechanics/Birds.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/SpiderWebs.h"

// Waits for the board to come to rest after a move, then runs what happens once a move: webs spread, fox and birds go, the board
// is reshuffled if it must be, and the hint, the checks and the input follow.
class OnGridStableManagers {
public:
    OnGridStableManagers(GameCore& core, const LevelStructure& level);

    SimpleSpiderWebManager SimpleSpiderWebManager;
    MetalSpiderWebManager MetalSpiderWebManager;
    FoxRoadManager FoxRoadManager;
    BirdManager BirdManager;
    bool IsWaitingForStable = true;                 // also for the opening board
    bool HasReshuffled = false;                     // in the chain under way

    void OnMoveMade();
    void Update();
    void Reset();

private:
    void OnGridStable();
    GameCore& core;
};

class TurnsManager {
public:
    TurnsManager(GameCore& core, int moves) : turns(moves), core(core) {}
    int turns;                                      // left
    int movesMade = 0, paidContinuations = 0, adsContinuations = 0;

    void OnMoveMade() { Change(-1), ++movesMade, Tell(); }
    void OnMoveAdded(int count) { Change(count), Tell(); }
    void OnBuyExtraTurns(int count) { Change(count), ++paidContinuations, Tell(); }
    void OnExtraTurnsForAds(int count) { Change(count), ++adsContinuations, Tell(); }
    void CheatSetTurnCount(int count) { turns = count, Tell(); }

private:
    void Change(int count) { turns += count; }
    void Tell();
    GameCore& core;
};

// Rearranges the plain pieces; without a playable order the level is lost.
class Reshuffle_LogicProcess : public LogicProcessTimedBase {
public:
    using LogicProcessTimedBase::LogicProcessTimedBase;
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    std::vector<std::pair<int, Point>> pieces;      // numbers, and where they stood
    bool canBeDone = false;
};
