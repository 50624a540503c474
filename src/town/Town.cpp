#include "town/TownScene.h"
#include "town/story/TutorialComix.h"
#include "town/story/TutorialShade.h"
#include "ui/Feature.h"
#include "ui/nls/TextId.h"

static void FillComix(SceneObject& copy, App&) {
    copy.Need<TutorialComix>().Init(TextId::comix_house05_stage2_step0, {}, true, ComixVeil::Black, ComixSpeaker::Emily);
}

Feature TownFeature() {
    return {.addComponents = ComponentTypes::Add<TownMain, RoomDecorScene, BuildingAvailablePopup, TutorialComix, TutorialShade, TutorialShadeUIElement>,
            .samples = {{"TutorialComix", FillComix}, {"TutorialComix_Beside", FillComix}}};
}
