#include "ui/widgets/Layouts.h"
#include <climits>

void ArcLayout::CalculateRadial() {
    std::vector<RectTransform*> placed;
    for (Transform* child : transform->Children())
        if (auto* rect = dynamic_cast<RectTransform*>(child); rect && (rect->object->IsActive() || !onlyLayoutVisible))
            placed.push_back(rect);
    if (placed.empty()) return;
    const auto count = static_cast<float>(placed.size());
    const float gaps = std::max(1.0f, std::max(count, static_cast<float>(reservedCount)) - 1);
    const Vec2 size = GetRectTransform().Size();
    const float angleStep = 180 / gaps, xStep = size.x / gaps;
    float angle = (childAlignment >= Alignment::lowerLeft ? 270.0f : 90.0f) - angleStep * (count - 1) / 2;
    float x = -xStep * (count - 1) / 2;
    for (RectTransform* child : placed) {
        child->SetPivot({0.5f, 0.5f});
        child->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        child->SetLocalPosition({x, size.y / 2 * std::sin(angle * std::numbers::pi_v<float> / 180), 0});
        x += xStep;
        angle += angleStep;
    }
}

static int LinesFor(int count, int inOne) { return count / inOne + (count % inOne > 0); }

int GridLayoutGroupTailCentering::Fitting(int axis) const {
    const float step = Cell(axis) + Gap(axis);
    return step <= 0 ? INT_MAX : std::max(1, static_cast<int>(std::floor((OwnSize(axis) - Padding(axis) + Gap(axis) + 0.001f) / step)));
}

void GridLayoutGroupTailCentering::Measure(int axis) {
    const int count = static_cast<int>(LaidOut().size());
    int least, liked;
    if (axis == 0) {
        least = constraint == Constraint::FixedColumnCount ? constraintCount
                : constraint == Constraint::FixedRowCount  ? LinesFor(count, constraintCount)
                                                           : 1;
        liked = constraint == Constraint::Flexible ? static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count)))) : least;
    } else {
        least = liked = constraint == Constraint::FixedColumnCount ? LinesFor(count, constraintCount)
                        : constraint == Constraint::FixedRowCount  ? constraintCount
                                                                   : LinesFor(count, Fitting(0));
    }
    auto size = [&](int cells) { return Padding(axis) + (Cell(axis) + Gap(axis)) * static_cast<float>(cells) - Gap(axis); };
    sizes[axis] = {size(least), size(liked), -1};
}

void GridLayoutGroupTailCentering::Arrange(int axis) {
    const auto children = LaidOut();
    const int count = static_cast<int>(children.size());
    if (axis == 0 || count == 0) return;     // positions depend on width and height, so only the second pass sets them
    int cells[2] = {Fitting(0), Fitting(1)}; // columns, rows
    if (constraint != Constraint::Flexible) {
        const int fixed = constraint == Constraint::FixedColumnCount ? 0 : 1;
        cells[fixed] = constraintCount;
        cells[1 - fixed] = LinesFor(count, constraintCount);
    }
    const int main = startAxis == Axis::Horizontal ? 0 : 1, inLine = cells[main];
    int actual[2];
    // With alignTailToCenter, the last line is centred within the space of a full line, even if it is the only line.
    actual[main] = alignTailToCenter ? inLine : std::clamp(cells[main], 1, count);
    actual[1 - main] = std::clamp(cells[1 - main], 1, LinesFor(count, inLine));

    const bool fromFarSide[2] = {static_cast<int>(startCorner) % 2 == 1, static_cast<int>(startCorner) / 2 == 1};
    float start[2];
    for (int a : {0, 1}) start[a] = StartOffset(a, static_cast<float>(actual[a]) * (Cell(a) + Gap(a)) - Gap(a));
    const int tail = count % inLine;
    for (int i = 0; i < count; ++i) {
        float place[2]; // in cells
        place[main] = static_cast<float>(i % inLine);
        place[1 - main] = static_cast<float>(i / inLine);
        if (alignTailToCenter && i >= count - tail) place[main] += static_cast<float>(inLine - tail) / 2;
        for (int a : {0, 1}) {
            if (fromFarSide[a]) place[a] = static_cast<float>(actual[a] - 1) - place[a];
            PlaceChild(*children[static_cast<size_t>(i)], a, start[a] + (Cell(a) + Gap(a)) * place[a], Cell(a));
        }
    }
}
