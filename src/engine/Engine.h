#pragma once
#include <chrono>
#include <functional>

// Runs the game frame by frame: in the window's main loop, for screenshots and in tests.
namespace Engine {

void Start(); // registers the engine's component types and loads the style sheet; call it once

// Runs one frame, from the player's input to the drawing; Engine.cpp shows the whole order. Draws only if `draws` is set.
void Frame(double realSeconds, bool draws = false);

// One iteration of the window's main loop: reads the player's input, then runs and shows a frame. False if the player wants to quit.
bool RunIteration();

// Skips every second frame to save battery, once `isQuiet` has returned true for 15 seconds without any input.
void HalveFrameRateWhile(std::function<bool()> isQuiet);

// Calls `turn` until it returns false, then `end`. In a browser, Run returns immediately and the page calls both later, so everything
// they use must outlive main().
int Run(std::function<bool()> turn, std::function<int()> end);

// Used by Engine.cpp and Page.cpp. Delays the next iteration of the main loop until that time. On the desktop this function sleeps. In a
// browser it returns immediately, and iterations that begin too early are skipped; a hidden page runs none.
void DelayUntil(std::chrono::steady_clock::time_point until);

}
