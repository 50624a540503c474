#pragma once
#include "engine/ui/Layout.h"

// Arranges its children along an arch, evenly from left to right; with an alignment to the bottom the arch is upside down.
class ArcLayout : public LayoutGroup {
public:
    int reservedCount = 5;         // the arch has room for at least this many children
    bool onlyLayoutVisible = true; // hidden children take no place
    FIELDS_ON(LayoutGroup, reservedCount, onlyLayoutVisible)
    void Measure(int) override {}
    void Arrange(int) override { CalculateRadial(); }

private:
    void CalculateRadial();
};

// A grid of equal cells. The last line is centred if it is incomplete.
class GridLayoutGroupTailCentering : public LayoutGroup {
public:
    enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight } startCorner = Corner::UpperLeft;
    enum class Axis { Horizontal, Vertical } startAxis = Axis::Horizontal; // the direction in which a line is filled
    Vec2 cellSize{100, 100}, spacing;
    enum class Constraint { Flexible, FixedColumnCount, FixedRowCount } constraint = Constraint::Flexible;
    int constraintCount = 2;
    bool alignTailToCenter = true;
    FIELDS_ON(LayoutGroup, startCorner, startAxis, cellSize, spacing, constraint, constraintCount, alignTailToCenter)

    void SetConstraintCount(int value) { constraintCount = std::max(1, value), MarkForRebuild(); }
    void Measure(int axis) override;
    void Arrange(int axis) override;

private:
    float Cell(int axis) const { return axis == 0 ? cellSize.x : cellSize.y; }
    float Gap(int axis) const { return axis == 0 ? spacing.x : spacing.y; }
    int Fitting(int axis) const; // number of cells that there is room for
};
ENUM_NAMES(GridLayoutGroupTailCentering::Corner, UpperLeft, UpperRight, LowerLeft, LowerRight)
ENUM_NAMES(GridLayoutGroupTailCentering::Axis, Horizontal, Vertical)
ENUM_NAMES(GridLayoutGroupTailCentering::Constraint, Flexible, FixedColumnCount, FixedRowCount)
