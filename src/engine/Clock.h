#pragma once
#include <cstdint>

// The one clock of the game. The main loop steps it once a frame; tests step it as they like and never sleep.
//
// Frame time = min(real time, 0.03 s) × time scale. A fixed step is due after every 0.03 s of that time: at most one a frame at
// scale 1, up to five at scale 5.
namespace Clock {

constexpr float longestFrame = 0.03f; // seconds
constexpr int64_t fixedStepMicros = 30'000;

void Step(double realSeconds); // starts a new frame
void Reset();                  // returns to the state at program start

double Time();           // game seconds since the start
float FrameTime();       // length of this frame in game seconds
double RealTime();       // real seconds since the start
float RealFrameTime();   // length of this frame in real seconds, neither capped nor scaled
float SmoothFrameTime(); // RealFrameTime, smoothed over some frames
float PacedFrameTime();  // FrameTime, or more on a slow device: for animations that skip frames instead of playing in slow motion
int64_t Frame();         // number of this frame, from 1
int FixedSteps();        // number of fixed steps that are due in this frame

float TimeScale();
void SetTimeScale(float scale);

}
