#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/ComponentFields.h"

// The surroundings of the house that one plays for: sharp while the level is "loading", out of focus behind the "board", in the
// sun after the "win". content/towns says which region is which place, content/art/recipes/places.json how it looks.
class PlacePicture : public Component {
public:
    std::string moment = "board";
    FIELDS(moment)

    static void GoTo(int buildingId);                   // all that are made from now on show its place
    void Show(std::string newMoment);
    void OnCreated() override { Show(moment); }
    void OnDestroyed() override;

private:
    std::string pages;                                  // on the graphics card only as long as it is seen
};
