#include "drawing/History.h"
#include <algorithm>
#include "foundation/JsonRecord.h"

// As the text would have it: ends of teleports without a partner are no part of a step.
LEGrid LEHistory::Clone(LEGrid grid) {
    grid.RemoveInvalidTeleports();
    return grid;
}

void LEHistory::AddInputAction(const LEGrid& grid) {
    if (!steps.empty() && grid == last) return;
    last = grid;
    steps.resize(std::min(index + 1, steps.size()));
    steps.push_back({Clone(grid), {}});
    index = steps.size() - 1;
}
void LEHistory::AddDrawing(const LevelDrawing& before, const LevelDrawing& after) {
    AddInputAction(before.Grid);
    steps.resize(index + 1);
    SetAside(before);
    steps.push_back({Clone(after.Grid), unsaved.back()});
    last = after.Grid;
    ++index;
}

bool LEHistory::StepBack(LevelDrawing& drawing) {
    if (index > 0) return Step(drawing, -1);
    if (steps.empty() || drawing.Grid == steps[0].grid) return false;
    drawing.Grid = last = steps[0].grid;                        // it was cleared before anything was drawn
    return true;
}

// Passes over steps that change nothing, like a single end of a teleport that is gone already.
bool LEHistory::Step(LevelDrawing& drawing, int way) {
    const LEGrid shown = drawing.Grid;
    bool isOther = false;
    while (!isOther && drawing.Grid == shown && (way > 0 ? index + 1 < steps.size() : index > 0)) {
        if (auto& other = steps[way > 0 ? index + 1 : index].otherSide) {
            drawing.Grid = steps[index].grid;
            std::swap(drawing, *other);
            unsavedAsJson.clear();
            if (std::ranges::find(unsaved, other) == unsaved.end()) unsaved.push_back(other);
            isOther = true;
        }
        index = way > 0 ? index + 1 : index - 1;
        drawing.Grid = last = steps[index].grid;
    }
    return isOther || !(drawing.Grid == shown);
}

void LEHistory::SetAside(const LevelDrawing& drawing) {
    unsaved.push_back(std::make_shared<LevelDrawing>(drawing));
    unsavedAsJson.clear();
}
const std::string& LEHistory::UnsavedAsJson() {
    if (unsavedAsJson.empty()) {
        for (auto& drawing : unsaved) unsavedAsJson += (unsavedAsJson.empty() ? "[" : ",") + JsonHelper::SerializeToString(*drawing);
        unsavedAsJson += unsaved.empty() ? "[]" : "]";
    }
    return unsavedAsJson;
}
void LEHistory::Saved(const LevelDrawing& drawing) {
    for (auto& step : steps)
        if (step.otherSide) step.otherSide->Follow(drawing);
    unsaved.clear();
    unsavedAsJson.clear();
}
