#pragma once
#include "engine/draw/Sprite.h"
#include "engine/scene/RectTransform.h"

// Gives a part of a screen another place, size and scale in an upright window, so that parts can be one below the other instead of
// side by side. The part also follows when the window is turned. If this component is on the object of a full-screen popup itself,
// `size` is the space that the popup's parts need in an upright window. The popup is then drawn as large as possible for this space.
class WhenUpright : public Component {
public:
    Vec2 at, size;   // if `size` is 0, the size doesn't change
    float scale = 0; // if it is 0, the scale doesn't change
    SpriteRef image; // another picture for an upright window; empty: the picture doesn't change
    FIELDS(at, size, scale, image)
    // Arranges all parts of a screen immediately. Only needed before it is measured, or before its pictures are loaded.
    static void Arrange(const SceneObject& screen);
    void OnUpdate() override;

private:
    struct Place {
        Vec2 at, size;
        float scale = 1;
        SpriteRef image;
    };
    void Arrange();
    std::optional<Place> lying; // while the window is upright: the values for a landscape window
};
