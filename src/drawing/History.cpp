#include "drawing/History.h"

// As the text would have it: ends of teleports without a partner are no part of a step.
LEGrid LEHistory::Clone(LEGrid grid) {
    grid.RemoveInvalidTeleports();
    return grid;
}

void LEHistory::AddInputAction(const LEGrid& grid) {
    LEGrid now = Clone(grid);
    if (!steps.empty() && now == steps[index].grid) return;
    steps.resize(std::min(index + 1, steps.size()));
    steps.push_back({std::move(now), {}});
    index = steps.size() - 1;
}
void LEHistory::AddDrawing(const LevelDrawing& before, const LevelDrawing& after) {
    AddInputAction(before.Grid);
    steps.resize(index + 1);
    steps.push_back({Clone(after.Grid), std::make_shared<LevelDrawing>(before)});
    ++index;
}

bool LEHistory::Step(LevelDrawing& drawing, size_t to, size_t border) {
    if (auto& other = steps[border].otherSide) std::swap(drawing, *other);
    drawing.Grid = steps[to].grid;
    index = to;
    return true;
}
