#include "events/core/EventProgressBtn.h"
#include "engine/motion/Tween.h"

int EventGainBtn::GainOf(const EventScores& scores) const {
    const auto gained = scores.find(eventMeta.id);
    return gained == scores.end() ? 0 : gained->second;
}
void EventGainBtn::ShowGain(int gain, const char* trigger) {
    animText->SetText(fmt::format("+ {}", gain));
    animator->SetTrigger(trigger);
}

static float Part(int value, int max) { return max > 0 ? static_cast<float>(value) / static_cast<float>(max) : 0; }

void EventProgressBtn::ShowProgress(int value, int max) {
    tileContainer->SetActive(false);
    progressContainer->SetActive(true);
    progress->SetValue(Part(value, max), false);
    progressText->SetText(fmt::format("{}/{}", value, max));
}
void EventProgressBtn::ShowWhatWasCollected(SpriteRef picture) {
    for (auto& item : winAnimationItems) item->sprite = picture;
}
void EventProgressBtn::RunGain(int gain, int from, int to, int max, std::function<void()> onEnd) {
    ShowGain(gain);
    Tweens::Between(this, Part(from, max), Part(to, max), 1, [this](float value) { progress->SetValue(value, false); });
    Tweens::Int(this, from, to, 1, [this, max](int value) {
        progressText->SetText(fmt::format("{}/{}", value, max));
    }).OnComplete(std::move(onEnd));
}
