#include <emscripten.h>
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/draw/Window.h"

// Module.page is defined in page.js, and Module.boot in tools/web/boot.js. `stopped` shows an error below a title in the player's
// language.
// clang-format off
EM_JS(void, ShowPageError, (const char* text), { Module.boot.stopped(UTF8ToString(text)); });

using Time = std::chrono::steady_clock;
static std::function<bool()> nextTurn;
static std::function<int()> atEnd;
static Time::time_point heldUntil;

EM_JS(void, EndTurn, (), { Module.page.endTurn(); });
// clang-format on

// Catches errors: one that leaves this function would freeze the page without a message.
static void TurnOfPage() {
    // To save battery, frames that the browser requests before `heldUntil` are skipped. But these requests aren't exactly
    // regular, so one that is at most 10 ms early is accepted.
    if (Time::now() + std::chrono::milliseconds(10) < heldUntil) return;
    try {
        if (nextTurn()) return EndTurn();
        emscripten_cancel_main_loop();
        atEnd();
    } catch (const std::exception& error) {
        emscripten_cancel_main_loop();
        EngineLog::Write(LogLevel::error, "Engine", error.what());
        Window::ShowError("Cloverbay has stopped", error.what());
    }
}

int Engine::Run(std::function<bool()> turn, std::function<int()> end) {
    nextTurn = std::move(turn);
    atEnd = std::move(end);
    emscripten_set_main_loop(TurnOfPage, 0, false);
    return 0;
}
void Engine::DelayUntil(Time::time_point until) { heldUntil = until; }

void Window::ShowError(const std::string&, const std::string& text) { ShowPageError(text.c_str()); }
