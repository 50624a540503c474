#pragma once
#include <optional>
#include "match3/board/LogicProcess.h"
#include "match3/board/Match3Events.h"
#include "match3/moves/MatchManager.h"

// Finds every move on the board, and the one to show. Never draws from the level's random source.
class HintManager {
public:
    explicit HintManager(GameCore& core) : core(core) {}

    // All swaps that line up three, then all double taps on bonuses. The short form ends with the first cell that has a swap.
    std::vector<Move> GetAllPossibleMoves(bool oneIsEnough) const;
    Move GetBestMoveForHint(std::vector<Move>& allMoves) const;     // the best match; the same one for the same board
    int CalculateMoveWeight(const Move& move) const;                // its MatchType; 1 for a double tap

    void ShowHint();
    void HideHint();
    void RenewHint();                                               // a piece has changed under it; the level's processes don't notice
    const std::optional<Move>& Hint() const { return hint; }        // on show

private:
    int WeightOn(ColorMap& map, const Move& move) const;
    GameCore& core;
    std::optional<Move> hint;
};

struct CalculateHint_LogicProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override;
};
struct ShowHint_LogicProcess : ImmidiateProcessBase {
    ShowHint_LogicProcess(GameCore& core, Move move, bool isOn) : ImmidiateProcessBase(core), move(move), isOn(isOn) {}
    void Show(BoardViews& views) const override;
    const Move move;
    const bool isOn;                                                // false: it goes
};
