#include <SDL.h>
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"

namespace Window {

extern SDL_Window* window;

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
