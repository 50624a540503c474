#include "town/buildings/TutorialRepairHouses.h"

TutorialRepairHouses& TutorialRepairHouses::Init() {
    for (auto& button : {okBtn, Ref<Btn>(blackVeil)}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

void TutorialRepairHouses::BeforeFirstShow() {
    const std::pair<Ref<SceneObject>, float> turns[] = {{step1, 1},   {txtStep1, 2},   {step2, 3},    {txtStep2, 4},          {step3, 5},
                                                        {bubble1, 6}, {bubble2, 6.5f}, {txtStep3, 8}, {Ref(okBtn->object), 9}};
    for (auto& [part, turn] : turns) Appear(*part->transform, turn * delay, duration);
    for (auto& [arrow, turn] : {std::pair(arrow1, 2.0f), {arrow2, 4.0f}, {arrow3, 8.0f}}) AppearMove(*arrow, turn * delay, duration);
}

void TutorialRepairHouses::Appear(Transform& part, float delay, float duration) {
    part.SetLocalScale(0);
    Tweens::Scale(&part, 1, duration).SetDelay(delay).SetEase(Ease::OutBack);
}
// The arrow swings into its place.
void TutorialRepairHouses::AppearMove(Image& arrow, float delay, float duration) {
    static constexpr float swing = 36;                  // degrees
    const float angle = arrow.transform->LocalAngle();
    arrow.color = Color{0, 0, 0, 0};
    arrow.transform->SetLocalAngle(angle + swing);
    Tweens::Rotate(arrow.transform, angle, duration).SetDelay(delay);
    Tweens::Tint(&arrow, Color{}, duration).SetDelay(delay);
}
