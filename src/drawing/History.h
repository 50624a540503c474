#pragma once
#include "drawing/LevelDrawing.h"

// Undo and redo. A step holds the board; only where another drawing began does it bring back goals, moves, flags and balances too.
class LEHistory {
public:
    LEHistory() = default;
    explicit LEHistory(const LevelDrawing& drawing) : steps{{Clone(drawing.Grid), {}}} {}

    void AddInputAction(const LEGrid& grid);                    // nothing if it is as it was
    void AddDrawing(const LevelDrawing& before, const LevelDrawing& after);     // `after` takes the place of `before`, one undo away
    bool StepBack(LevelDrawing& drawing) { return index > 0 && Step(drawing, index - 1, index); }
    bool StepForward(LevelDrawing& drawing) { return index + 1 < steps.size() && Step(drawing, index + 1, index + 1); }
    size_t Count() const { return steps.size(); }
    size_t Index() const { return index; }

private:
    struct OneStep {
        LEGrid grid;
        std::shared_ptr<LevelDrawing> otherSide;                // the drawing on the far side of the way to the step before
    };
    static LEGrid Clone(LEGrid grid);
    bool Step(LevelDrawing& drawing, size_t to, size_t border);
    std::vector<OneStep> steps;
    size_t index = 0;
};
