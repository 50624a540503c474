#pragma once
#include "engine/Enums.h"
#include "engine/draw/Painter.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

// Base of all visible components. On a canvas they are drawn in tree order. In the world they are sorted by sortingOrder,
// then farthest first (z), then by tree order.
class Drawable : public Component {
public:
    Color color;
    int sortingOrder = 0;
    bool raycastTarget = true;                                              // whether the pointer can hit this drawable
    enum class Mask { none, inside, outside } maskInteraction = Mask::none; // visible only inside or outside SpriteMasks

    virtual void Draw(Painter& painter) = 0;  // draws in local coordinates of the transform
    virtual Rect Bounds() const;              // its area in local coordinates; by default the object's rectangle
    virtual bool Hits(Vec2 worldPoint) const; // whether the point is inside its bounds
    FIELDS(color, sortingOrder, raycastTarget, ("mask", maskInteraction))
};
ENUM_NAMES(Drawable::Mask, none, inside, outside)
