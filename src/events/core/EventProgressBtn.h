#pragma once
#include "engine/motion/Animator.h"
#include "engine/ui/Slider.h"
#include "ui/widgets/TownBtn.h"

// The button of an event in which won levels count. On the win screen it shows what the level has added.
class EventGainBtn : public EventBtn {
public:
    Ref<Label> animText;
    Ref<Animator> animator; // the trigger "Active" shows that something was gained
    FIELDS_ON(EventBtn, animText, animator)

protected:
    int GainOf(const EventScores& scores) const;
    void ShowGain(int gain, const char* trigger = "Active");
};

// A button that can show the player's progress instead of the time left. On the win screen the progress grows by what the level has added.
class EventProgressBtn : public EventGainBtn {
public:
    Ref<SceneObject> tileContainer, progressContainer;
    Ref<Slider> progress;
    Ref<Label> progressText;
    std::vector<Ref<Image>> winAnimationItems; // pictures of what was collected; they fly around the added number
    FIELDS_ON(EventGainBtn, tileContainer, progressContainer, progress, progressText, ("spark", winAnimationItems))

protected:
    void ShowWhatWasCollected(SpriteRef picture);
    void ShowProgress(int value, int max);
    void RunGain(int gain, int from, int to, int max, std::function<void()> onEnd);
};
