#pragma once
#include <cstdlib>
#include <ctime>
#include "engine/Engine.h"
#include "engine/draw/Window.h"

// Of this thread: other programs don't count.
inline double WorkedMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

// A window of the usual size in which everything is handed to the graphics driver, but nothing is drawn: without a card the
// driver's share would be all that is measured.
struct SilentWindow {
    SilentWindow() {
        setenv("GALLIUM_NOOP", "1", 1);
        Window::Open({"bench"});
    }
    ~SilentWindow() { Window::Close(); }

    // Milliseconds that this thread has worked for the next frame.
    static double Frame() {
        const double start = WorkedMilliseconds();
        Engine::Frame(1.0 / 60, true);
        const double milliseconds = WorkedMilliseconds() - start;
        Window::Present();
        return milliseconds;
    }
};
