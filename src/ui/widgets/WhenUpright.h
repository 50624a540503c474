#pragma once
#include "engine/draw/Sprite.h"
#include "engine/scene/RectTransform.h"

class Canvas;

// Gives a part of a popup another place, size and scale in an upright window, so that parts can be one below the other instead of
// side by side. If this component is on the object of a full-screen popup itself, `size` is the space that the popup's parts need
// in an upright window. The popup is then drawn as large as possible for this space.
class WhenUpright : public Component {
public:
    Vec2 at, size;   // if `size` is 0, the size doesn't change
    float scale = 0; // if it is 0, the scale doesn't change
    SpriteRef image; // another picture for an upright window; empty: the picture doesn't change
    FIELDS(at, size, scale, image)
    static void Arrange(const SceneObject& popup); // arranges all of its parts for the current shape of the window

private:
    struct Place {
        Vec2 at, size;
        float scale = 1;
        SpriteRef image;
    };
    void ChangeRoom(Canvas& canvas);
    void ChangePlace();
    std::optional<Place> lying; // the values of the template, for windows that aren't upright
};
