#include "leveldrawing/History.h"
#include <algorithm>
#include "engine/json/JsonRecord.h"
#include "foundation/CollectionUtils.h"

// Removes single ends of teleports, which neither a step of the history nor a level's text can contain.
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
    SetAside(before);
    Add(unsaved.back(), after.Grid);
}
void LEHistory::AddReplaced(const std::vector<LevelDrawing>& there, const LevelDrawing& drawing) {
    auto before = std::make_shared<LevelDrawing>(drawing);
    for (auto& one : there) {
        Add(std::move(before), one.Grid);
        before = std::make_shared<LevelDrawing>(one);
        replaced.push_back(before);
        unsaved.push_back(before);
    }
    if (!there.empty()) Add(std::move(before), drawing.Grid);
    unsavedAsJson.clear();
}
void LEHistory::Add(std::shared_ptr<LevelDrawing> before, const LEGrid& after) {
    AddInputAction(before->Grid);
    steps.resize(index + 1);
    steps.push_back({Clone(after), std::move(before)});
    last = after;
    ++index;
}

bool LEHistory::StepBack(LevelDrawing& drawing) {
    if (index > 0) return Step(drawing, -1);
    if (steps.empty() || drawing.Grid == steps[0].grid) return false;
    drawing.Grid = last = steps[0].grid; // undoes the clearing of the board, which adds no step
    return true;
}

// Skips steps that change nothing visible, for example when a single end of a teleport was drawn.
bool LEHistory::Step(LevelDrawing& drawing, int direction) {
    const LEGrid shown = drawing.Grid;
    bool isOther = false;
    while (!isOther && drawing.Grid == shown && (direction > 0 ? index + 1 < steps.size() : index > 0)) {
        if (auto& other = steps[direction > 0 ? index + 1 : index].otherSide) {
            drawing.Grid = steps[index].grid;
            std::swap(drawing, *other);
            unsavedAsJson.clear();
            CollectionUtils::AddDistinct(unsaved, other);
            isOther = true;
        }
        index = direction > 0 ? index + 1 : index - 1;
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
std::vector<LevelDrawing> LEHistory::UnsavedHere() const {
    std::vector<LevelDrawing> all;
    for (auto& one : unsaved)
        if (!Contains(replaced, one)) all.push_back(*one);
    return all;
}
void LEHistory::Saved(const LevelDrawing& drawing, const std::optional<std::string>& formerText) {
    for (auto& step : steps) {
        if (!step.otherSide) continue;
        if (!step.otherSide->ownText) step.otherSide->ownText = formerText;
        step.otherSide->Follow(drawing);
    }
    unsaved = std::exchange(replaced, {});
    unsavedAsJson.clear();
}
