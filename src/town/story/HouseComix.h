#pragma once
#include "ui/screens/UIPopupBase.h"
#include "ui/widgets/UniversalButton.h"

enum class ComixSpeaker;

// A house's story told by itself, bubble after bubble, without the town behind it: what is said at the stage that the house
// has reached, or, as a briefing, before its first repair.
//
//     UiManager::CreateUi<HouseComix>(app, HouseComix::briefing).Initialize(5);
class HouseComix : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/AfterDisenchantComix", {"Prefabs/UI/EnchantedHouseBriefingComix"}};
    static constexpr auto briefing = useTemplate.optionalPaths[0];

    bool isBriefing = false;
    Ref<UniversalButton> next;                          // as large as the screen
    Ref<Image> speaker;                                 // "char"
    Ref<SceneObject> back;                              // the speech bubble
    Ref<Label> text, speakerName;
    std::string emily, villageGirl;                     // their pictures
    FIELDS_ON(UIPopupBase, isBriefing, next, speaker, back, text, speakerName, emily, villageGirl)

    void Initialize(int newHouseId);

private:
    void Appear(int newStep, float delay);
    void Clicked();
    void CloseAfter(float delay);
    int houseId = 0, stage = 0, step = 0;
};
