#pragma once
#include "engine/motion/Animator.h"
#include "engine/ui/Slider.h"
#include "ui/widgets/TownBtn.h"

// The button of an event that won levels bring forward. Where others show the time that is left, it can show how far the player
// is, and on the win screen it grows by what the level gave.
class EventProgressBtn : public EventBtn {
public:
    Ref<SceneObject> tileContainer, progressContainer;
    Ref<Slider> progress;
    Ref<Label> progressText, animText;
    Ref<Animator> animator;                             // "Active": something was gained
    FIELDS_ON(EventBtn, tileContainer, progressContainer, progress, progressText, animText, animator)

protected:
    void ShowProgress(int value, int max);
    void RunGain(int gain, int from, int to, int max, std::function<void()> onEnd);
};
