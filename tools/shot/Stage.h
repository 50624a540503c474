#pragma once
#include <string>
#include "engine/draw/Texture.h"
#include "engine/scene/SceneObject.h"

void BeginWindow(int width, int height); // from now on, pictures look as if the game had been started in a window of this size

// Shows one template or scene in a window of this size, always at the same time of the same day, so that the same options give the same
// picture. Templates that fill the screen have the town behind them, others a plain background.
class Stage {
public:
    Stage(const std::string& name, int width, int height); // throws an ArgumentError if nothing has this name
    Stage(const Stage&) = delete;

    Pixels PictureAt(float seconds);                       // `seconds` after the screen has appeared; must not decrease
    bool HasSomethingToSee() const;                        // false for templates that only play sounds or contain others
    std::vector<std::string> TextsOutsideTheirBox() const; // object name and text, one line each
    Rect Subject() const;                                  // the visible part, in pixels from the top left

private:
    struct Emptied { // a member, so that its destructor runs even if PutUp throws
        ~Emptied();
    } emptied;
    void PutUp(const SceneObject& original);
    const int width, height;
    double begin = 0;
    Ref<SceneObject> subject; // empty for a scene
};
