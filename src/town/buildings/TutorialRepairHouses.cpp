#include "town/buildings/TutorialRepairHouses.h"

TutorialRepairHouses& TutorialRepairHouses::Init() {
    for (auto& button : {okBtn, Ref<Btn>(blackVeil)}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

void TutorialRepairHouses::BeforeFirstShow() {
    for (auto& [part, turn] : {std::pair(step1, 1.0f),
                               {txtStep1, 2.0f},
                               {step2, 3.0f},
                               {txtStep2, 4.0f},
                               {step3, 5.0f},
                               {bubble1, 6.0f},
                               {bubble2, 6.5f},
                               {txtStep3, 8.0f},
                               {Ref(okBtn->object), 9.0f}})
        Appear(*part->transform, turn * delay, duration);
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
