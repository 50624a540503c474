#include "engine/ui/WindowInput.h"
#include <SDL.h>
#include <map>
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/ui/Pointer.h"

// Converts fractions of the window (y down) to the game's pixels (y up).
static Vec2 OnScreen(float x, float y) { return Vec2{x, 1 - y} * Screen::Size(); }

// Uses the size of our window, because the event may name no window: in Safari the pointer leaves the window just before a button
// is released.
static Vec2 OfMouse(int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(SDL_RenderGetWindow(Window::Renderer()), &width, &height);
    return OnScreen(static_cast<float>(x) / static_cast<float>(width), static_cast<float>(y) / static_cast<float>(height));
}

// Converts the system's long finger numbers to 1, 2, 3 …; when a finger is lifted, its number is free again.
static int NumberOf(SDL_FingerID finger, bool lifts) {
    static std::map<SDL_FingerID, int> down;
    auto known = down.find(finger);
    int number = known == down.end() ? 1 : known->second;
    if (known == down.end())
        while (std::ranges::any_of(down, [&](auto& entry) { return entry.second == number; })) ++number;
    if (lifts) down.erase(finger);
    else down[finger] = number;
    return number;
}

std::string KeyName(int sign, int place) {
    if (sign == SDLK_AC_BACK) return "Escape"; // the back button of a phone
    const bool isForeign = sign > SDLK_DELETE && !(sign & SDLK_SCANCODE_MASK);
    std::string name = isForeign ? SDL_GetScancodeName(static_cast<SDL_Scancode>(place)) : SDL_GetKeyName(sign);
    if (name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z') name[0] += 'a' - 'A';
    return name;
}

void ShowCursor() {
    static SDL_Cursor *const arrow = SDL_GetDefaultCursor(), *const hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
    SDL_Cursor* cursor = Pointer::IsOverButton() ? hand : arrow;
    if (cursor && cursor != SDL_GetCursor()) SDL_SetCursor(cursor);
}

void HandleWindowEvent(const SDL_Event& event) {
    switch (event.type) {
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) Pointer::Move(OfMouse(event.motion.x, event.motion.y));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        if (event.button.which == SDL_TOUCH_MOUSEID) break;
        Vec2 at = OfMouse(event.button.x, event.button.y);
        int button = event.button.button == SDL_BUTTON_LEFT ? 0 : event.button.button == SDL_BUTTON_RIGHT ? 1 : 2;
        if (event.type == SDL_MOUSEBUTTONDOWN) Pointer::Down(at, 0, button);
        else Pointer::Up(at, 0, button);
        break;
    }
    case SDL_MOUSEWHEEL:
        Pointer::Scroll(OfMouse(event.wheel.mouseX, event.wheel.mouseY), {event.wheel.preciseX, event.wheel.preciseY});
        break;
    case SDL_FINGERDOWN: Pointer::Down(OnScreen(event.tfinger.x, event.tfinger.y), NumberOf(event.tfinger.fingerId, false)); break;
    case SDL_FINGERMOTION: Pointer::Move(OnScreen(event.tfinger.x, event.tfinger.y), NumberOf(event.tfinger.fingerId, false)); break;
    case SDL_FINGERUP: Pointer::Up(OnScreen(event.tfinger.x, event.tfinger.y), NumberOf(event.tfinger.fingerId, true)); break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Pointer::Cancel(0); // the button may be released elsewhere
        break;
    case SDL_USEREVENT: Pointer::Cancel(NumberOf(event.user.code, true)); break; // a touch cancelled by the browser
    case SDL_KEYDOWN: Pointer::Press(KeyName(event.key.keysym.sym, event.key.keysym.scancode), event.key.repeat != 0); break;
    case SDL_KEYUP: Pointer::Release(KeyName(event.key.keysym.sym, event.key.keysym.scancode)); break;
    case SDL_TEXTINPUT: Pointer::Type(event.text.text, event.text.windowID != 0); break; // text from the web page has no window
    case SDL_TEXTEDITING: Pointer::Compose(event.edit.text); break;
    }
}
