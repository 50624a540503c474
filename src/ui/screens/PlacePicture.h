#pragma once
#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentFields.h"

class PlayerBuildings;

// The surroundings of the house from which the level is played. `moment` selects the picture: "loading" is sharp, "board" is out
// of focus, and "win" is in the sun. content/towns defines the place of each region, and content/art/recipes/places.json
// describes what a place looks like. Houses that the player hasn't restored yet are shown unrestored.
class PlacePicture : public Component {
public:
    std::string moment = "board";
    Ref<Image> unrestored; // copied for each house that isn't restored yet, and drawn over the picture
    FIELDS(moment, unrestored)

    static void GoTo(int buildingId, const PlayerBuildings& buildings); // pictures created from now on show the place of this house
    void Show(std::string newMoment);
    void OnCreated() override { Show(moment); }
    void OnDestroyed() override;

private:
    std::vector<Ref<SceneObject>> houses;
    std::string pages; // this picture's atlas pages; unloaded as soon as no PlacePicture shows them
};
