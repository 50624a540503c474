#include "engine/draw/Screen.h"
#include <SDL.h>
#include "engine/draw/Window.h"

namespace Window {

extern SDL_Window* window;
extern bool isMaximised;

void StartTyping(const Rect& field) {
    if (!window) return;
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const float k = static_cast<float>(height) / Screen::Size().y;
    const SDL_Rect place{static_cast<int>(field.x * k), height - static_cast<int>(field.Top() * k), static_cast<int>(field.width * k),
                         static_cast<int>(field.height * k)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}
void StopTyping() {
    if (window) SDL_StopTextInput();
}

}

bool Screen::HasFullScreen() { return true; }
bool Screen::IsFullScreen() { return Window::window && SDL_GetWindowFlags(Window::window) & SDL_WINDOW_FULLSCREEN; }
void Screen::SetFullScreen(bool on) {
    if (!Window::window) return;
    const bool wasMaximised = Window::isMaximised;      // the library only knows the way back to the free window
    SDL_SetWindowFullscreen(Window::window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (!on && wasMaximised) SDL_MaximizeWindow(Window::window);
}
