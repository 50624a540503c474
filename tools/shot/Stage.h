#pragma once
#include <string>
#include "engine/draw/Texture.h"
#include "engine/scene/SceneObject.h"

// A template or scene, put up alone in a window of this size and at the same moment of the same day each time, so that the
// same order gives the same picture. Templates of whole screens stand before the town, small ones on cream.
class Stage {
public:
    Stage(const std::string& name, int width, int height);      // throws an ArgumentError when there is none of that name
    Stage(const Stage&) = delete;

    Pixels PictureAt(float seconds);                            // after it appeared; moments in order
    bool HasSomethingToSee() const;                             // some templates only sound, or hold others
    std::vector<std::string> TextsOutsideTheirBox() const;      // object and text, one line each
    Rect Subject() const;                                       // what there is to see, in pixels from the upper left

private:
    struct Emptied {                                            // also when putting up fails half way
        ~Emptied();
    } emptied;
    void PutUp(const SceneObject& original);
    const int width, height;
    double begin = 0;
    Ref<SceneObject> subject;                                   // empty for a scene
};
