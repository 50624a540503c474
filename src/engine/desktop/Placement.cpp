#include <SDL.h>
#include <cstdio>
#include "engine/EngineLog.h"
#include "engine/Errors.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/files/Preferences.h"

// Stores the position and size of the player's window and whether it fills the screen, and restores them at the next start.

namespace Window {

extern SDL_Window* window;

static constexpr const char* preference = "window";
static SDL_Rect place{};         // the window's place while it is neither maximised nor full-screen
static bool isMaximised = false; // the window is maximised, or will be again after leaving full screen
static std::string stored;

struct Frame { // the size of the system's frame around the window
    int top = 0, left = 0, bottom = 0, right = 0;
};
static Frame FrameOf(SDL_Window* one) {
    Frame frame;
    SDL_GetWindowBordersSize(one, &frame.top, &frame.left, &frame.bottom, &frame.right);
    return frame;
}

// The area of a display without panels and docks.
static SDL_Rect FreeArea(int display) {
    SDL_Rect free{0, 0, 1280, 720};
    SDL_GetDisplayUsableBounds(display, &free);
    return free;
}

// Fits a stored window and its frame into a screen that exists now: the previous one may be disconnected, or smaller now.
static SDL_Rect Inside(SDL_Rect wanted, const Frame& frame) {
    const SDL_Point middle{wanted.x + wanted.w / 2, wanted.y + wanted.h / 2};
    const SDL_Rect free = FreeArea(std::max(0, SDL_GetPointDisplayIndex(&middle)));
    wanted.w = std::min(wanted.w, free.w - frame.left - frame.right);
    wanted.h = std::min(wanted.h, free.h - frame.top - frame.bottom);
    wanted.x = std::clamp(wanted.x, free.x + frame.left, free.x + free.w - frame.right - wanted.w);
    wanted.y = std::clamp(wanted.y, free.y + frame.top, free.y + free.h - frame.bottom - wanted.h);
    return wanted;
}

// Returns the window's place for the first start: centred, 16:9 and as large as possible, but not as high as the screen. A window
// of that height without a frame would look like a full-screen one to IsFullScreen. It could also become too high, because some
// systems add the frame and report the size of their panels only later.
static SDL_Rect Largest(const Frame& frame) {
    const SDL_Rect free = FreeArea(0);
    const int width = free.w - frame.left - frame.right, height = free.h - frame.top - frame.bottom;
    SDL_Point size{std::min(width, height * 16 / 9), std::min(height, width * 9 / 16)};
    SDL_Rect screen{};
    SDL_GetDisplayBounds(0, &screen);
    if (size.y == screen.h) size = {size.x * 9 / 10, size.y * 9 / 10};
    return {free.x + frame.left + (width - size.x) / 2, free.y + frame.top + (height - size.y) / 2, size.x, size.y};
}

static SDL_Rect PlaceNow() {
    SDL_Rect now{};
    SDL_GetWindowPosition(window, &now.x, &now.y);
    SDL_GetWindowSize(window, &now.w, &now.h);
    return now;
}

static void Remember() {
    const char* fills = Screen::IsFullScreen() ? (isMaximised ? "both" : "screen") : isMaximised ? "free area" : "nothing";
    const std::string now = fmt::format("{} {} {} {} {}", place.x, place.y, place.w, place.h, fills);
    if (now == stored) return;
    stored = now;
    try {
        Preferences::Set(preference, now);
    } catch (const std::exception& error) { // the next start uses the place that was stored before
        EngineLog::Write(LogLevel::warning, "Window", error.what());
    }
}

// Called after each frame. When the system maximises a window or makes it full-screen, it often moves or resizes the window
// before it reports the new state. So a place is stored only after it has lasted for a moment.
void KeepPlace() {
    constexpr Uint32 lasting = 300; // milliseconds
    static SDL_Rect before{}, maximised{};
    static Uint32 changedAt = 0;
    if (!place.w || !IsSeen()) return; // the window only shows an error, or is minimised
    const SDL_Rect now = PlaceNow();
    if (!SDL_RectEquals(&now, &before)) changedAt = SDL_GetTicks();
    before = now;
    if (SDL_GetTicks() - changedAt < lasting) return;

    const Uint32 flags = SDL_GetWindowFlags(window);
    const bool isFull = Screen::IsFullScreen();
    // The system has ended full screen, but SDL would restore it as soon as the window was minimised and shown again.
    if (!isFull && flags & SDL_WINDOW_FULLSCREEN) return Screen::SetFullScreen(false);
    // When a maximised window is minimised and shown again, SDL has forgotten that it is maximised. Only its size still shows it.
    if (!isFull && flags & SDL_WINDOW_MAXIMIZED) maximised = now;
    isMaximised = flags & SDL_WINDOW_MAXIMIZED || (isMaximised && (isFull || SDL_RectEquals(&now, &maximised)));
    if (!isFull && !isMaximised) place = now;
    Remember();
}

void OpenForPlayer(const std::string& title) {
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"); // otherwise the screen never turns off while the game is open, even minimised
    // On a dense screen, newer versions of SDL would measure a new window in physical pixels, but limit it to the smaller size
    // that the system reports for the screen. "0" switches this scaling off.
    SDL_SetHintWithPriority("SDL_VIDEO_WAYLAND_SCALE_TO_DISPLAY", "0", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw Error(std::string("No display: ") + SDL_GetError());
    stored = Preferences::GetText(preference);
    char fills = 'n';
    const bool isKnown =
        std::sscanf(stored.c_str(), "%d %d %d %d %c", &place.x, &place.y, &place.w, &place.h, &fills) == 5 && place.w > 0 && place.h > 0;
    // The size of the frame is known only when the window is open.
    const SDL_Rect guess = isKnown ? Inside(place, {}) : Largest({});
    Open({title, guess.w, guess.h});
    SDL_PumpEvents();
    place = isKnown ? Inside(place, FrameOf(window)) : Largest(FrameOf(window));
    // Resizes only if necessary: a tiling window manager refuses, and SDL would then draw for a size that the window doesn't have.
    if (place.w != guess.w || place.h != guess.h) SDL_SetWindowSize(window, place.w, place.h);
    SDL_SetWindowPosition(window, place.x, place.y);
    isMaximised = fills == 'f' || fills == 'b';
    if (fills == 'f') SDL_MaximizeWindow(window);
    if (fills == 's' || fills == 'b') SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
    SDL_QuitSubSystem(SDL_INIT_VIDEO); // matches SDL_InitSubSystem above; the open window keeps video running
}

}

bool Screen::HasFullScreen() { return true; }

// Compares the window with the screen, so that it also recognises a full screen that the system's keys or menus have switched on.
bool Screen::IsFullScreen() {
    if (!Window::window) return false;
    const SDL_Rect now = Window::PlaceNow();
    SDL_Rect screen{};
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) // all displays: if two show the same, the window may fill either of them
        if (SDL_GetDisplayBounds(i, &screen) == 0 && SDL_RectEquals(&now, &screen)) return true;
    // SDL doesn't notice when the screen's resolution changes. The comparison above then fails, so this also checks SDL's
    // full-screen flag. That flag stays set when the system, not SDL, ends the full screen. But then the window has a frame
    // again, or is in its old place.
    return SDL_GetWindowFlags(Window::window) & SDL_WINDOW_FULLSCREEN && Window::FrameOf(Window::window).top == 0 &&
           !SDL_RectEquals(&now, &Window::place);
}

void Screen::SetFullScreen(bool on) {
    if (!Window::window) return;
    // SDL can only end a full screen that it has begun itself. If the system has begun it, SDL must first begin one, too. SDL may
    // also have forgotten that the window was maximised.
    if (!on) {
        if (IsFullScreen()) SDL_SetWindowFullscreen(Window::window, SDL_WINDOW_FULLSCREEN_DESKTOP);
        if (Window::isMaximised) SDL_MaximizeWindow(Window::window);
    }
    SDL_SetWindowFullscreen(Window::window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}
