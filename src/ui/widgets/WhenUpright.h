#pragma once
#include "engine/draw/Sprite.h"
#include "engine/scene/RectTransform.h"

// Where this part of a popup stands in an upright window, and how large it is there: what lay side by side lies one below the other.
// On a popup itself, one that fills the screen: how much room its parts need there. It is drawn as large as that allows.
class WhenUpright : public Component {
public:
    Vec2 at, size;                                      // no size: its own
    SpriteRef image;                                    // another picture there; none: its own
    FIELDS(at, size, image)
    static void Arrange(const SceneObject& popup);      // all its parts, for the window as it is now

private:
    struct Place {
        Vec2 at, size;
        SpriteRef image;
    };
    std::optional<Place> lying;                         // as the template has it
};
