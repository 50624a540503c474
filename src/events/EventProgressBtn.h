#pragma once
#include "engine/motion/Animator.h"
#include "engine/ui/Slider.h"
#include "ui/widgets/TownBtn.h"

// The button of an event that won levels bring forward: on the win screen it tells what the level gave.
class EventGainBtn : public EventBtn {
public:
    Ref<Label> animText;
    Ref<Animator> animator;                             // "Active": something was gained
    FIELDS_ON(EventBtn, animText, animator)

protected:
    int GainOf(const EventScores& scores) const;
    void ShowGain(int gain, const char* trigger = "Active");
};

// A button that can show the player's progress in place of the time left. The progress grows by what the level gave.
class EventProgressBtn : public EventGainBtn {
public:
    Ref<SceneObject> tileContainer, progressContainer;
    Ref<Slider> progress;
    Ref<Label> progressText;
    std::vector<Ref<Image>> winAnimationItems;          // they fly round the gain
    FIELDS_ON(EventGainBtn, tileContainer, progressContainer, progress, progressText, ("spark", winAnimationItems))

protected:
    void ShowWhatWasCollected(SpriteRef picture);
    void ShowProgress(int value, int max);
    void RunGain(int gain, int from, int to, int max, std::function<void()> onEnd);
};
