#pragma once
#include <cstdlib>
#include <ctime>
#include "engine/Engine.h"
#include "engine/draw/Window.h"

// CPU time of this thread, so that other programs don't count.
inline double WorkedMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

// A window of the usual size. The graphics driver gets everything but draws nothing: on a machine without a GPU, its drawing would take
// nearly all of the measured time.
struct SilentWindow {
    SilentWindow() {
        setenv("GALLIUM_NOOP", "1", 1);
        Window::Open({"bench"});
    }
    ~SilentWindow() { Window::Close(); }

    // Runs the next frame and returns how many milliseconds this thread has worked for it.
    static double Frame() {
        const double start = WorkedMilliseconds();
        Window::isOutdated = true; // otherwise, a frame in which nothing moves wouldn't be drawn
        Engine::Frame(1.0 / 60, true);
        const double milliseconds = WorkedMilliseconds() - start;
        Window::Present();
        return milliseconds;
    }
};
