#include "ui/widgets/ProgressBars.h"
#include "engine/Clock.h"

void ProgressBarFilled::SetProgress(float value, float max) {
    target = max > 0 ? std::clamp(value / max, 0.0f, 1.0f) : 1;
    if (!glides) progressFill->fillAmount = target;
    if (progressText) progressText->SetText(fmt::format("{:.0f}/{:.0f}", value, max));
}
void ProgressBarFilled::OnUpdate() {
    if (glides) progressFill->fillAmount = Lerp(progressFill->fillAmount, target, std::min(Clock::FrameTime() * 5, 1.0f));
}

void ProgressBarSliced::OnCreated() {
    // SetProgress, which sets fullWidth, may already have been called while the bar was hidden.
    if (!fullWidth) SetProgress(0);
}
void ProgressBarSliced::SetProgress(float progress) {
    if (!fullWidth) fullWidth = progressImage->SizeDelta().x;
    progressImage->SetSizeDelta({*fullWidth * progress, progressImage->SizeDelta().y});
    if (progressText) progressText->SetText(fmt::format("{:.0f}%", progress * 100));
}
