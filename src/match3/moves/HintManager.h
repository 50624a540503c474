#pragma once
#include <optional>
#include "match3/board/LogicProcess.h"
#include "match3/board/Match3Events.h"
#include "match3/moves/MatchManager.h"

// Finds all possible moves, and the one to show as a hint. It doesn't use the level's random numbers, so hints never change how
// the level continues. content/animations/hint.json decides after how many seconds the player sees the hint.
class HintManager {
public:
    explicit HintManager(GameCore& core) : core(core) {}

    // All swaps that line up three pieces, then all double taps on bonuses. With oneIsEnough it stops at the first cell that has
    // a move.
    std::vector<Move> GetAllPossibleMoves(bool oneIsEnough) const;
    Move GetBestMoveForHint(std::vector<Move>& allMoves) const; // the best match; always the same for the same board
    int CalculateMoveWeight(const Move& move) const;            // MatchType of the move; 1 for a double tap

    void ShowHint();
    void HideHint();
    // Replaces the hint immediately, without a logic process. Its mark appears after some seconds, as after a move. Call it when a piece
    // under the hint has changed, or when the player opens the settings or the tool shop, or puts a tool back.
    void RenewHint();
    const std::optional<Move>& Hint() const { return hint; } // the hint that is shown now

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
    const bool isOn; // false: hides the hint
};
