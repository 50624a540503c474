#pragma once
#include "ui/screens/UIPopupBase.h"
#include "ui/widgets/UniversalButton.h"

enum class ComixSpeaker;

// Shows the story of one house, bubble after bubble, without the town behind it. The texts belong to the stage that the house has
// reached; a briefing shows the texts from before the first repair.
//
//     UiManager::CreateUi<HouseComix>(app, HouseComix::briefing).Initialize(5);
class HouseComix : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/AfterDisenchantComix", {"Prefabs/UI/EnchantedHouseBriefingComix"}};
    static constexpr auto briefing = useTemplate.optionalPaths[0];

    bool isBriefing = false;
    Ref<UniversalButton> next; // covers the whole screen
    Ref<Image> speaker;        // the object "char" in the template
    Ref<SceneObject> back;     // the speech bubble
    Ref<Label> text, speakerName;
    std::string emily, villageGirl; // names of their pictures
    FIELDS_ON(UIPopupBase, isBriefing, next, speaker, back, text, speakerName, emily, villageGirl)

    void Initialize(int newHouseId);

private:
    void Appear(int newStep, float delay);
    void Clicked();
    void CloseAfter(float delay);
    int houseId = 0, stage = 0, step = 0;
};
