#include "town/story/HouseComix.h"
#include "player/state/Player.h"
#include "town/story/TownComix.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"

void HouseComix::Initialize(int newHouseId) {
    houseId = newHouseId;
    for (Transform* child : transform->Children()) child->object->SetActive(false);
    if (TownComix::StepCount(houseId, 0) == 0) return CloseAfter(isBriefing ? 2 : 0.1f);
    stage = isBriefing ? 0 : app->player().buildings.GetById(houseId).restoreStep;
    if (TownComix::StepCount(houseId, stage) == 0) return CloseAfter(2);
    for (Transform* child : transform->Children()) child->object->SetActive(true);
    next->SetCallback([this] { Clicked(); });
    Appear(0, 1);
}

void HouseComix::Appear(int newStep, float delay) {
    step = newStep;
    const auto who = TownComix::SpeakerOf(houseId, stage, step);
    const bool isVillageGirl = who == ComixSpeaker::VillageGirl;
    speaker->sprite = ResourcesHelper::LoadSprite(isVillageGirl ? villageGirl : emily);
    LocalizedText::Of(*speakerName).Initialize(isVillageGirl ? TextId::speaker_villageGirl : TextId::speaker_emily);
    LocalizedText::Of(*text).Initialize(TextIdFn::ComixHouse(houseId, stage, step, who));
    next->SetEnabled(false); // so that the player can't skip a text before it has appeared
    speaker->transform->SetLocalScale(0);
    back->transform->SetLocalScale(0);
    UIHelper::TweenUIElementScale(*speaker->transform, 1, Ease::OutBack, 0.5f, delay);
    UIHelper::TweenUIElementScale(*back->transform, 1, Ease::OutBack, 0.5f, delay + 0.5f, [this] { next->SetEnabled(true); });
}

void HouseComix::Clicked() {
    if (step + 1 < TownComix::StepCount(houseId, stage)) Appear(step + 1, 0);
    else CloseUI();
}

void HouseComix::CloseAfter(float delay) {
    Invoke(delay, [this] { CloseUI(); });
}
