#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"

// A picture that fills as something goes on, with numbers that say how far: "7/12". Its image says from which side ("fill").
class ProgressBarFilled : public Component {
public:
    Optional<Label> progressText;
    Ref<Image> progressFill;
    bool glides = false;                                // towards what it was told, instead of being there at once
    FIELDS(progressText, progressFill, glides)
    void SetProgress(float value, float max = 1);
    void OnUpdate() override;

private:
    float target = 0;
};

// A bar that grows with its picture's width, and says "50%". In the template it is full, with its pivot at the end that stays.
class ProgressBarSliced : public Component {
public:
    Optional<Label> progressText;
    Ref<RectTransform> progressImage;
    FIELDS(progressText, progressImage)
    void SetProgress(float progress);                   // from 0 to 1
    void OnCreated() override;

private:
    std::optional<float> fullWidth;
};
