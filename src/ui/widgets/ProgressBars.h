#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"

// A progress bar that fills its image, with a text such as "7/12". The image's "fill" determines the side from which it is
// filled.
class ProgressBarFilled : public Component {
public:
    Optional<Label> progressText;
    Ref<Image> progressFill;
    bool glides = false; // moves to a new value smoothly instead of showing it immediately
    FIELDS(progressText, progressFill, glides)
    void SetProgress(float value, float max = 1);
    void OnUpdate() override;

private:
    float target = 0;
};

// A progress bar that changes its image's width, with a text such as "50%". In the template, the image must have its full width,
// and its pivot must be at the end that doesn't move.
class ProgressBarSliced : public Component {
public:
    Optional<Label> progressText;
    Ref<RectTransform> progressImage;
    FIELDS(progressText, progressImage)
    void SetProgress(float progress); // from 0 to 1
    void OnCreated() override;

private:
    std::optional<float> fullWidth;
};
