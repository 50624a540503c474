#pragma once
#include "drawing/LevelDrawing.h"

// Undo and redo. A step holds the board; only where another drawing began does it bring back goals, moves, flags and balances too.
class LEHistory {
public:
    LEHistory() = default;
    explicit LEHistory(const LevelDrawing& drawing) : steps{{Clone(drawing.Grid), {}}}, last(drawing.Grid) {}

    void AddInputAction(const LEGrid& grid);                    // nothing if it is as it was
    void AddDrawing(const LevelDrawing& before, const LevelDrawing& after);     // `after` takes the place of `before`, one undo away
    bool StepBack(LevelDrawing& drawing);
    bool StepForward(LevelDrawing& drawing) { return Step(drawing, 1); }
    size_t Count() const { return steps.size(); }
    size_t Index() const { return index; }

    // Drawings that somebody may want back and that no step may lead to any more: kept until the level is saved.
    void SetAside(const LevelDrawing& drawing);
    const std::string& UnsavedAsJson();                         // an array; cheap to ask in each frame
    void Saved(const LevelDrawing& drawing);                    // the others belong to that file, too

private:
    struct OneStep {
        LEGrid grid;
        std::shared_ptr<LevelDrawing> otherSide;                // the drawing on the far side of the way to the step before
    };
    static LEGrid Clone(LEGrid grid);
    bool Step(LevelDrawing& drawing, int way);
    std::vector<OneStep> steps;
    size_t index = 0;
    LEGrid last;                                                // as it was drawn, with all its ends of teleports
    std::vector<std::shared_ptr<LevelDrawing>> unsaved;
    std::string unsavedAsJson;                                  // empty: they have changed since
};
