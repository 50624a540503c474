#include <SDL.h>
#include <csignal>
#include <thread>
#include "engine/Engine.h"
#include "engine/draw/Window.h"

namespace Window {
void KeepPlace();                                       // Placement.cpp
}

// The terminal that it was started from is closed: the library hears only that the system ends the program. Who read what the game says
// (./run 2>&1 | tee log) is gone by then: the next line must not end it before it has taken its leave.
static void LeaveWithTerminal() {
    std::signal(SIGPIPE, [](int) {});                   // not SIG_IGN, which a browser that we open would inherit
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);     // started by nohup
}

int Engine::Run(std::function<bool()> turn, std::function<int()> end) {
    LeaveWithTerminal();
    while (turn()) Window::KeepPlace();
    return end();
}
void Engine::HoldBack(std::chrono::steady_clock::time_point until) { std::this_thread::sleep_until(until); }

void Window::ShowError(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}
