#pragma once
#include "engine/Enums.h"
#include "engine/draw/Painter.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

// Everything that can be seen. On a canvas it is drawn where it stands in the tree; in the world it is sorted: by
// sortingOrder, then farthest first (z), then by tree order.
class Drawable : public Component {
public:
    Color color;
    int sortingOrder = 0;
    bool raycastTarget = true;                  // may the pointer hit it?
    enum class Mask { none, inside, outside } maskInteraction = Mask::none;     // with the sprite masks in the world

    virtual void Draw(Painter& painter) = 0;    // in its own space: local points of the transform
    virtual Rect Bounds() const;                // the same space; its rectangle, unless it has a size of its own
    virtual bool Hits(Vec2 worldPoint) const;   // inside its bounds
    FIELDS(color, sortingOrder, raycastTarget, ("mask", maskInteraction))
};
ENUM_NAMES(Drawable::Mask, none, inside, outside)
