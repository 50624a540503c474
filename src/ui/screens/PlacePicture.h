#pragma once
#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentFields.h"

class PlayerBuildings;

// The surroundings of the house for which the level is played: sharp while the level is "loading", out of focus behind the "board", in
// the sun after the "win". content/towns says which region is which place, content/art/recipes/places.json how a place looks. Houses
// that the player hasn't restored yet are shown unrestored.
class PlacePicture : public Component {
public:
    std::string moment = "board";
    Ref<Image> unrestored;                              // copied for each such house, and drawn over the picture
    FIELDS(moment, unrestored)

    static void GoTo(int buildingId, const PlayerBuildings& buildings);     // all created from now on show the place of this house
    void Show(std::string newMoment);
    void OnCreated() override { Show(moment); }
    void OnDestroyed() override;

private:
    std::vector<Ref<SceneObject>> houses;
    std::string pages;                                  // of the atlas; in the GPU's memory only while a PlacePicture shows them
};
