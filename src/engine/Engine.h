#pragma once
#include <chrono>
#include <functional>

// Runs the game frame by frame: in the window's main loop, for screenshots and in tests.
namespace Engine {

void Start();                                   // registers the engine's component types and loads the style sheet; call it once

// Runs one frame: input → … → draw → … → end-of-frame waits; Engine.cpp shows the whole order. Without `draws` nothing is drawn.
void Frame(double realSeconds, bool draws = false);

// One iteration of the window's main loop: reads the player's input, then runs and shows a frame. False if the player wants to quit.
bool RunIteration();

// Skips every second frame to save battery while `isQuiet` returns true and there has been no input for 15 seconds.
void HalveFrameRateWhile(std::function<bool()> isQuiet);

// Calls `turn` until it returns false, then `end`. In a browser, Run returns immediately and the page calls both later, so everything
// they use must outlive main().
int Run(std::function<bool()> turn, std::function<int()> end);

// For Engine.cpp: delays the next turn until that time. On the desktop it sleeps. In a browser it never does: turns that come too early
// are skipped, and a hidden page gets none.
void DelayUntil(std::chrono::steady_clock::time_point until);

}
