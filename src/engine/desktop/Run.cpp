#include <SDL.h>
#include <csignal>
#include <thread>
#include "engine/Engine.h"
#include "engine/draw/Window.h"

namespace Window {
void KeepPlace(); // defined in Placement.cpp
}

// Closing the terminal that started the game sends SIGHUP, which SDL doesn't handle. The reader of our output (./run 2>&1 | tee log) may
// be gone by then; without a handler for SIGPIPE, the next log line would kill us before we have shut down.
static void LeaveWithTerminal() {
    std::signal(SIGPIPE, [](int) {}); // not SIG_IGN, which a browser that we open would inherit
    // If the game was started with nohup, SIGHUP stays ignored.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

int Engine::Run(std::function<bool()> turn, std::function<int()> end) {
    LeaveWithTerminal();
    while (turn()) Window::KeepPlace();
    return end();
}
void Engine::DelayUntil(std::chrono::steady_clock::time_point until) { std::this_thread::sleep_until(until); }

void Window::ShowError(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}
