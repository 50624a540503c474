#include <emscripten.h>
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/draw/Window.h"

// What the page offers stands in web/page.js, as Module.page. It has words of its own for the title, in the player's language.
// clang-format off
EM_JS(void, TellPageError, (const char* text), { Module.boot.stopped(UTF8ToString(text)); });

using Time = std::chrono::steady_clock;
static std::function<bool()> nextTurn;
static std::function<int()> atEnd;
static Time::time_point heldUntil;

EM_JS(void, EndTurn, (), { Module.page.endTurn(); });
// clang-format on

// An error that leaves a turn would leave the page standing without a word.
static void TurnOfPage() {
    // The browser sets the pace, and may be up to so much early for a turn; what is left out spares the battery.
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
void Engine::HoldBack(Time::time_point until) { heldUntil = until; }

void Window::ShowError(const std::string&, const std::string& text) { TellPageError(text.c_str()); }
