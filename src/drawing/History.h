#pragma once
#include "drawing/LevelDrawing.h"

// Undo and redo. A step holds the board; only where another drawing began does it bring back goals, moves, flags and balances too.
class LEHistory {
public:
    LEHistory() = default;
    explicit LEHistory(const LevelDrawing& drawing) : steps{{Clone(drawing.Grid), {}}}, last(drawing.Grid) {}

    void AddInputAction(const LEGrid& grid);                    // nothing if it is as it was
    void AddDrawing(const LevelDrawing& before, const LevelDrawing& after);     // `after` takes the place of `before`, one undo away
    void AddReplaced(const std::vector<LevelDrawing>& there, const LevelDrawing& drawing);   // the same for what lies where it is saved
    bool StepBack(LevelDrawing& drawing);
    bool StepForward(LevelDrawing& drawing) { return Step(drawing, 1); }
    size_t Count() const { return steps.size(); }
    size_t Index() const { return index; }
    bool LeadsToAnother() const { return index > 0 && steps[index].otherSide; }         // the next undo brings another drawing

    // Drawings that somebody may want back and that no step may lead to any more: kept until the level is saved. What that save
    // replaces stays until the next one.
    void SetAside(const LevelDrawing& drawing);
    bool HasUnsaved() const { return !unsaved.empty(); }
    const std::string& UnsavedAsJson();                         // an array; cheap to ask in each frame
    std::vector<LevelDrawing> UnsavedHere() const;              // without what has been replaced elsewhere
    // The drawings behind other steps belong to that file now, too; `formerText` is the text they were drawn on, if it isn't there any
    // more.
    void Saved(const LevelDrawing& drawing, const std::optional<std::string>& formerText = {});

private:
    struct OneStep {
        LEGrid grid;
        std::shared_ptr<LevelDrawing> otherSide;                // the drawing on the far side of the way to the step before
    };
    static LEGrid Clone(LEGrid grid);
    void Add(std::shared_ptr<LevelDrawing> before, const LEGrid& after);
    bool Step(LevelDrawing& drawing, int way);
    std::vector<OneStep> steps;
    size_t index = 0;
    LEGrid last;                                                // as it was drawn, with all its ends of teleports
    std::vector<std::shared_ptr<LevelDrawing>> unsaved, replaced;
    std::string unsavedAsJson;                                  // empty: they have changed since
};
