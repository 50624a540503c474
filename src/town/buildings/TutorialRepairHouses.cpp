#include "town/buildings/TutorialRepairHouses.h"

TutorialRepairHouses& TutorialRepairHouses::Init() {
    for (auto& button : {okBtn, Ref<Btn>(blackVeil)}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

void TutorialRepairHouses::BeforeFirstShow() {
    const float last = bubble1 ? 8 : 6;
    const std::pair<SceneObject*, float> turns[] = {{step1.get(), 1},      {txtStep1.get(), 2},    {step2.get(), 3},
                                                    {txtStep2.get(), 4},   {step3.get(), 5},       {bubble1.get(), 6},
                                                    {bubble2.get(), 6.5f}, {txtStep3.get(), last}, {okBtn->object, last + 1}};
    for (auto& [part, turn] : turns)
        if (part) Appear(*part->transform, turn);
    for (auto& [arrow, turn] : {std::pair(arrow1, 2.0f), {arrow2, 4.0f}, {arrow3, last}}) AppearMove(*arrow, turn);
}

void TutorialRepairHouses::Appear(Transform& part, float turn) const {
    part.SetLocalScale(0);
    Tweens::Scale(&part, 1, duration).SetDelay(turn * delay).SetEase(Ease::OutBack);
}
void TutorialRepairHouses::AppearMove(Image& arrow, float turn) const {
    const float angle = arrow.transform->LocalAngle();
    arrow.color = Color{0, 0, 0, 0};
    arrow.transform->SetLocalAngle(angle + swing);
    Tweens::Rotate(arrow.transform, angle, duration).SetDelay(turn * delay);
    Tweens::Tint(&arrow, Color{}, duration).SetDelay(turn * delay);
}
