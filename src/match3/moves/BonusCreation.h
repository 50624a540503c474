#pragma once
#include "match3/board/LogicProcess.h"
#include "match3/moves/MatchManager.h"

// Hits the cells of a plain match of three, which makes no bonus.
class HandleMatch3_LogicProcess : public ImmidiateProcessBase {
public:
    HandleMatch3_LogicProcess(GameCore& core, const MatchInfo& match);
    void DoOnEnter() override;
    void DoOnExit() override;

private:
    std::span<Cell* const> cells;
};

// Handles a match of four or more pieces, which turns one of them into a bonus.
class HandleMatchGenerateBonusLogicProcess : public LogicProcessTimedBase {
public:
    HandleMatchGenerateBonusLogicProcess(GameCore& core, const MatchInfo& match);
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;

private:
    Cell* GetPointToGenerateBonus() const;
    const MatchType type;
    const Point mainPoint;
    std::span<Cell* const> cells;
    std::vector<int> flying; // numbers (Chip::number) of the pieces that are shown flying into the bonus
    Cell* mainCell = nullptr;
    Chip* bonus = nullptr;
};
