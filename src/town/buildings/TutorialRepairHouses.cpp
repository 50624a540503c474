#include "town/buildings/TutorialRepairHouses.h"

TutorialRepairHouses& TutorialRepairHouses::Init() {
    for (auto& button : {okBtn, Ref<Btn>(blackVeil)}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

void TutorialRepairHouses::BeforeFirstShow() {
    float after = delay / 2;
    for (auto& [part, before] : {std::pair(step1, 0.0f), {arrow1, 1.0f}, {step2, 0.3f}, {arrow2, 1.0f}, {step3, 0.3f}}) Appear(*part, after += before * delay);
}
void TutorialRepairHouses::Appear(SceneObject& part, float after) const {
    part.transform->SetLocalScale(0);
    Tweens::Scale(part.transform, 1, duration).SetDelay(after).SetEase(Ease::OutBack);
}
