#pragma once
#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentFields.h"

class PlayerBuildings;

// The surroundings of the house that one plays for: sharp while the level is "loading", out of focus behind the "board", in the
// sun after the "win". content/towns says which region is which place, content/art/recipes/places.json how it looks. Houses that
// the player has still to restore stand there as they are.
class PlacePicture : public Component {
public:
    std::string moment = "board";
    Ref<Image> unrestored;                              // what is copied for each such house, and laid over the picture
    FIELDS(moment, unrestored)

    static void GoTo(int buildingId, const PlayerBuildings& buildings);     // all that are made from now on show its place
    void Show(std::string newMoment);
    void OnCreated() override { Show(moment); }
    void OnDestroyed() override;

private:
    std::vector<Ref<SceneObject>> houses;
    std::string pages;                                  // on the graphics card only as long as it is seen
};
