#pragma once
#include "bench/app/OwnTime.h"
#include "engine/Engine.h"
#include "engine/draw/Window.h"

// A window of the usual size in which everything is handed to the graphics driver, but nothing is drawn: without a card the
// driver's share would be all that is measured.
struct SilentWindow {
    SilentWindow() {
        setenv("GALLIUM_NOOP", "1", 1);
        Window::Open({"bench"});
    }
    ~SilentWindow() { Window::Close(); }

    // Milliseconds that this thread has worked for the next frame: other programs don't count.
    static double Frame() {
        const double start = WorkedMilliseconds();
        Engine::Frame(1.0 / 60, true);
        const double milliseconds = WorkedMilliseconds() - start;
        Window::Present();
        return milliseconds;
    }
};
