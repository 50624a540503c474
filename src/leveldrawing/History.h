#pragma once
#include <memory>
#include "leveldrawing/LevelDrawing.h"

// Undo and redo. A step restores the board. Only a step between two different drawings also restores goals, moves, flags and balances.
class LEHistory {
public:
    LEHistory() = default;
    explicit LEHistory(const LevelDrawing& drawing) : steps{{Clone(drawing.Grid), {}}}, last(drawing.Grid) {}

    void AddInputAction(const LEGrid& grid);                                // does nothing if the board hasn't changed
    void AddDrawing(const LevelDrawing& before, const LevelDrawing& after); // `after` replaces `before`; one undo reverses that
    // Call it before `drawing` is saved to a place where other drawings (`there`) are stored. Undo can then bring these back.
    // They count as unsaved until the save after that one.
    void AddReplaced(const std::vector<LevelDrawing>& there, const LevelDrawing& drawing);
    bool StepBack(LevelDrawing& drawing);
    bool StepForward(LevelDrawing& drawing) { return Step(drawing, 1); }
    size_t Count() const { return steps.size(); }
    size_t Index() const { return index; }
    bool UndoSwitchesDrawing() const { return index > 0 && steps[index].otherSide; } // the next undo shows another drawing

    // Keeps a drawing that the designer might want back, even if undo can't reach it any more. It counts as unsaved until the
    // next save.
    void SetAside(const LevelDrawing& drawing);
    bool HasUnsaved() const { return !unsaved.empty(); }
    const std::string& UnsavedAsJson(); // an array; cached, so that it can be called in each frame
    // Returns the unsaved drawings, without those that the current save replaces (see AddReplaced).
    std::vector<LevelDrawing> UnsavedHere() const;
    // Call it after `drawing` was saved. The other drawings in the history get its level number and group, so that after an undo
    // they are saved to the same place. `formerText` becomes the LevelDrawing::ownText of those that have none.
    void Saved(const LevelDrawing& drawing, const std::optional<std::string>& formerText = {});

private:
    struct OneStep {
        LEGrid grid;
        // If this step switches between two drawings: the one that isn't shown now. Otherwise null.
        std::shared_ptr<LevelDrawing> otherSide;
    };
    static LEGrid Clone(LEGrid grid);
    void Add(std::shared_ptr<LevelDrawing> before, const LEGrid& after);
    bool Step(LevelDrawing& drawing, int direction);
    std::vector<OneStep> steps;
    size_t index = 0;
    LEGrid last; // the latest board, in which a teleport may still lack one end
    std::vector<std::shared_ptr<LevelDrawing>> unsaved, replaced;
    std::string unsavedAsJson; // cache of UnsavedAsJson; empty if `unsaved` has changed
};
