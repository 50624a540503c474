#include "match3/board/FrameManager.h"
#include <cmath>

int FrameManager::TimeToFrames(float duration) {
    // Calculates each step in single precision; otherwise durations close to a whole number of frames would round differently.
    float rest = std::fmod(duration, 0.03f);
    float whole = duration - rest;
    if (std::fabs(rest) > 0.0001f) whole = whole + 0.03f;
    float frames = whole / 0.03f;
    return static_cast<int>(std::nearbyint(frames));
}
