#include "engine/draw/Screen.h"
#include <SDL.h>

namespace Screen {

static Vec2 deviceSize = {1920, 1080};

void SetDeviceSize(Vec2 pixels) { deviceSize = {std::max(pixels.x, 1.0f), std::max(pixels.y, 1.0f)}; }
Vec2 DeviceSize() { return deviceSize; }
float PixelScale() { return std::min(deviceSize.x / smallest.x, deviceSize.y / smallest.y); }
Vec2 Size() { return deviceSize / PixelScale(); }
Rect SafeArea() { return {0, 0, Size().x, Size().y}; }
bool IsLandscape() { return deviceSize.x >= deviceSize.y; }

float Dpi() {
    float dpi = 96;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr);
    return dpi;
}
int RefreshRate() {
    SDL_DisplayMode mode{};
    return SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetCurrentDisplayMode(0, &mode) == 0 && mode.refresh_rate ? mode.refresh_rate : 60;
}

}
