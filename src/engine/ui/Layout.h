#pragma once
#include "engine/Enums.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

// The sizes that an object on a canvas asks for, along one axis (0: horizontal, 1: vertical).
struct LayoutSizes {
    float minimum = 0, preferred = 0, flexible = 0; // flexible: share of the remaining room
};

// Sets the sizes that one object asks for; −1 leaves a size to its content.
class LayoutElement : public Component {
public:
    Vec2 minimum{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    bool ignoreLayout = false;
    FIELDS(minimum, preferred, flexible, ignoreLayout)
};

// Base of components that place their children. A new kind implements Measure and Arrange. Both run for the widths of the whole tree
// first, then for the heights, because the height of a text depends on its width.
class LayoutGroup : public Component {
public:
    enum class Alignment { upperLeft, upperCenter, upperRight, middleLeft, middleCenter, middleRight, lowerLeft, lowerCenter, lowerRight };
    std::array<float, 4> padding{}; // left, right, top, bottom
    Alignment childAlignment = Alignment::upperLeft;

    virtual void Measure(int axis) = 0; // sets sizes[axis]; the sizes of the children are already set
    virtual void Arrange(int axis) = 0; // places the children; the group's own size is already set
    void OnEnabled() override;
    void OnFieldsChanged() override { ++changes; }
    void MarkForRebuild() { ++changes; } // call it after changing settings from code
    LayoutSizes sizes[2];
    int changes = 0;
    uint64_t laidOutFor = 0; // see Layout::RebuildChanged
    FIELDS(padding, childAlignment)

protected:
    std::vector<RectTransform*> LaidOut() const; // active children that this group places
    float Padding(int axis) const { return padding[static_cast<size_t>(axis) * 2] + padding[static_cast<size_t>(axis) * 2 + 1]; }
    float Fraction(int axis) const; // childAlignment as a number: 0 start, 0.5 middle, 1 end
    float StartOffset(int axis, float blockSize) const;
    float OwnSize(int axis) const;
    static void PlaceChild(RectTransform& child, int axis, float from, float size) { child.SetInset(axis, from, size); }
};
ENUM_NAMES(LayoutGroup::Alignment, upperLeft, upperCenter, upperRight, middleLeft, middleCenter, middleRight, lowerLeft, lowerCenter,
           lowerRight)

// Places children side by side, or one below the other.
class LineLayout : public LayoutGroup {
public:
    bool vertical = false;
    float spacing = 0;
    bool controlSize[2] = {false, false}; // whether this layout sets the children's sizes
    bool expand[2] = {false, false};      // whether the children share the remaining room
    void Measure(int axis) override;
    void Arrange(int axis) override;
    FIELDS_ON(LayoutGroup, vertical, spacing, ("controlWidth", controlSize[0]), ("controlHeight", controlSize[1]),
              ("expandWidth", expand[0]), ("expandHeight", expand[1]))

private:
    LayoutSizes ChildSizes(const RectTransform& child, int axis) const;
    void ArrangeAlong(int axis, const std::vector<RectTransform*>& children) const; // in the direction of the line
    void ArrangeAcross(int axis, const std::vector<RectTransform*>& children) const;
};

// Places children in cells of one size, row by row.
class GridLayout : public LayoutGroup {
public:
    Vec2 cellSize{100, 100}, spacing;
    int columns = 0; // 0: as many as fit
    void Measure(int axis) override;
    void Arrange(int axis) override;
    FIELDS_ON(LayoutGroup, cellSize, spacing, columns)

private:
    int Columns(size_t count) const;
};

// Sets the size of its own rectangle to the preferred size of its content.
class ContentFitter : public Component {
public:
    bool width = false, height = true;
    uint64_t laidOutFor = 0;
    FIELDS(width, height)
};

namespace Layout {

LayoutSizes SizesOf(const RectTransform& rect, int axis); // read from its LayoutElement, group, text or image
void RebuildNow(RectTransform& rect);                     // lays out this object and everything below it
void RebuildChanged();                                    // the layout phase: lays out every group whose content has changed

}
