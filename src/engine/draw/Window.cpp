#include "engine/draw/Window.h"
#include <SDL.h>
#include <cstring>
#include "engine/Errors.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Font.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Texture.h"
#include "engine/overlay/GuiPaint.h"

#if __has_feature(address_sanitizer)
// Keeps the graphics driver loaded until memory leaks are reported. Otherwise the report would include everything that the driver
// still uses.
extern "C" int dlclose(void*) { return 0; }
#endif

namespace Window {

SDL_Window* window = nullptr;
static SDL_Renderer* renderer = nullptr;
static int rendererNumber = 0;

static void MeasureScreen() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    Screen::SetDeviceSize({static_cast<float>(width), static_cast<float>(height)});
}

static void MakeRenderer() {
    renderer = SDL_CreateRenderer(window, -1,
                                  SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE | (HasDisplay() ? SDL_RENDERER_PRESENTVSYNC : 0));
    if (!renderer) throw Error(std::string("No renderer: ") + SDL_GetError());
    MeasureScreen();
}
static void DropRenderer() {
    Atlas::Forget();
    Font::Forget();
    GuiPaint::Forget();
    if (renderer) SDL_DestroyRenderer(std::exchange(renderer, nullptr));
    ++rendererNumber;
}

void Open(const Options& options) {
    Close();
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1"); // otherwise SDL switches batching off when a driver is named
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw Error(std::string("No display: ") + SDL_GetError());
    constexpr Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height, flags);
    if (!window) throw Error(std::string("No window: ") + SDL_GetError());
    RenewRenderer(); // also forgets textures that were created without a window, because they are empty
    Screen::ChooseCovers();
}
void RenewRenderer() {
    if (!window) return;
    DropRenderer();
    MakeRenderer();
}

void ShowIcon(const Pixels& icon) {
    if (!window || icon.IsEmpty()) return;
    Pixels plain = icon.Plain();
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(plain.bytes.data(), plain.width, plain.height, 32, plain.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

void Close() {
    if (!window) return;
    DropRenderer();
    SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool IsOpen() { return window != nullptr; }
bool IsSeen() { return window && !(SDL_GetWindowFlags(window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)); }
bool HasDisplay() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::strcmp(driver, "offscreen") != 0 && std::strcmp(driver, "dummy") != 0;
}
SDL_Renderer* Renderer() { return renderer; }
int RendererNumber() { return rendererNumber; }
void Present() { SDL_RenderPresent(renderer); }

Listeners<bool>& OnFocusChanged() {
    static Listeners<bool> listeners;
    return listeners;
}
Listeners<bool>& OnPauseChanged() {
    static Listeners<bool> listeners;
    return listeners;
}

static void NotifyListeners(const SDL_Event& event) {
    auto focus = [](bool on) { OnFocusChanged().InvokeAll("Window", on); };
    auto pause = [](bool on) { OnPauseChanged().InvokeAll("Window", on); };
    if (event.type == SDL_APP_WILLENTERBACKGROUND) pause(true);
    if (event.type == SDL_APP_DIDENTERFOREGROUND) pause(false);
    if (event.type != SDL_WINDOWEVENT) return;
    isOutdated = true; // the window may have lost its picture, for example while another one covered it
    switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: MeasureScreen(); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: focus(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: focus(false); break;
    case SDL_WINDOWEVENT_MINIMIZED: pause(true); break;
    case SDL_WINDOWEVENT_RESTORED: pause(false); break;
    }
}

bool PollEvents(const std::function<void(const SDL_Event&)>& handle) {
    bool wantsToLeave = false;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT) wantsToLeave = true;
        NotifyListeners(event);
        handle(event);
    }
    return wantsToLeave;
}

}
