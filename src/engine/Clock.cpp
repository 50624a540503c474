#include "engine/Clock.h"
#include <algorithm>
#include <cmath>

namespace Clock {

// Game time is counted in whole microseconds. With floating point, rounding errors would sometimes cause only 4 fixed steps a
// frame at time scale 5, instead of 5.
struct State {
    int64_t gameMicros = 0, toNextFixedStep = fixedStepMicros;
    double realTime = 0;
    float frameTime = 0, realFrameTime = 0, smoothFrameTime = 0, scale = 1;
    int64_t frame = 0;
    int fixedSteps = 0;
};
static State now;

void Step(double realSeconds) {
    realSeconds = std::max(realSeconds, 0.0);
    int64_t micros = std::llround(std::min<double>(realSeconds, longestFrame) * 1e6 * now.scale);
    ++now.frame;
    now.gameMicros += micros;
    now.frameTime = static_cast<float>(micros) * 1e-6f;
    now.realTime += realSeconds;
    now.realFrameTime = static_cast<float>(realSeconds);
    now.smoothFrameTime = now.frame == 1 ? now.realFrameTime : now.smoothFrameTime + (now.realFrameTime - now.smoothFrameTime) * 0.2f;
    now.toNextFixedStep -= micros;
    for (now.fixedSteps = 0; now.toNextFixedStep <= 0; ++now.fixedSteps) now.toNextFixedStep += fixedStepMicros;
}

void Reset() { now = State(); }

double Time() { return static_cast<double>(now.gameMicros) * 1e-6; }
float FrameTime() { return now.frameTime; }
double RealTime() { return now.realTime; }
float RealFrameTime() { return now.realFrameTime; }
float SmoothFrameTime() { return now.smoothFrameTime; }
float PacedFrameTime() {
    // A single long frame, such as the one that creates a popup, doesn't make the device a slow one. And however slow it is, a popup is
    // drawn once before it takes taps: an impatient second tap on a house must not press what appears in the same place.
    constexpr float mostSkipped = 0.15f;
    return std::max(now.frameTime, std::min({now.realFrameTime, now.smoothFrameTime, mostSkipped}) * now.scale);
}
int64_t Frame() { return now.frame; }
int FixedSteps() { return now.fixedSteps; }
float TimeScale() { return now.scale; }
void SetTimeScale(float scale) { now.scale = std::max(scale, 0.0f); }

}
