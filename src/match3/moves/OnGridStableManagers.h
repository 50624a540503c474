#pragma once
#include <optional>
#include <utility>
#include <vector>
#include "match3/board/LogicProcess.h"
#include "match3/board/Point.h"

class BirdManager;
class FoxRoadManager;
class LevelStructure;
class MetalSpiderWebManager;
class SimpleSpiderWebManager;

// Waits until the board is at rest after a move, then runs everything that happens once per move: webs spread, the fox and the
// birds move, and the board is reshuffled if necessary. The hint, the checks for win and defeat and the player's input follow.
class OnGridStableManagers {
public:
    OnGridStableManagers(GameCore& core, const LevelStructure& level);

    ::SimpleSpiderWebManager& SimpleSpiderWebManager;
    ::MetalSpiderWebManager& MetalSpiderWebManager;
    ::FoxRoadManager& FoxRoadManager;
    ::BirdManager& BirdManager;
    bool IsWaitingForStable = true; // true after a move, and at the level's start, until the board is at rest
    bool HasReshuffled = false;     // the board was reshuffled, and the checks after that haven't run yet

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
    int turns; // moves that are left
    int movesMade = 0, paidContinuations = 0, adsContinuations = 0;

    void OnMoveMade() { Change(-1), ++movesMade, SendChange(); }
    void OnMoveAdded(int count) { Change(count), SendChange(); }
    void OnBuyExtraTurns(int count) { Change(count), ++paidContinuations, SendChange(); }
    void OnExtraTurnsForAds(int count) { Change(count), ++adsContinuations, SendChange(); }
    void CheatSetTurnCount(int count) { turns = count, SendChange(); }

private:
    void Change(int count) { turns += count; }
    void SendChange();
    GameCore& core;
};

// Rearranges the plain pieces. If it finds no order with a possible move, the level is lost.
class Reshuffle_LogicProcess : public LogicProcessTimedBase {
public:
    using LogicProcessTimedBase::LogicProcessTimedBase;
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    std::vector<std::pair<int, Point>> pieces; // each piece's number (Chip::number) and its position before the reshuffle
    bool canBeDone = false;
};
