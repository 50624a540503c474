#include "engine/draw/Screen.h"
#include <SDL.h>
#include "engine/draw/Window.h"

namespace Screen {

static Vec2 deviceSize = {1920, 1080};
static Insets insets;
static float givenDpi = 0;

// Some GPUs don't support textures as large as the atlas pages for dense screens. Neither does Firefox when it hides the
// player's hardware from web pages.
static bool TakesLargePages() {
    constexpr int largest = 4800;
    SDL_RendererInfo card{};
    if (Window::Renderer()) SDL_GetRendererInfo(Window::Renderer(), &card);
    return card.max_texture_width == 0 || card.max_texture_width >= largest; // 0: no limit
}
constexpr float dense = 1.5f;
static bool isDense = false, areCoversDense = false; // cached, because every sprite needs them in each frame
bool IsDense(bool covers) { return isDense || (covers && areCoversDense); }
void SetDeviceSize(Vec2 pixels) {
    deviceSize = {std::max(pixels.x, 1.0f), std::max(pixels.y, 1.0f)};
    // A screen of 2560 × 1440 doesn't count as dense: the large atlas pages would take a gigabyte, and a browser would need
    // four times as long to fetch them, but hardly anybody could see the difference.
    isDense = PixelScale() > dense && TakesLargePages();
}
void ChooseCovers() { areCoversDense = isDense || (!IsLandscape() && deviceSize.y / smallest.y > dense && TakesLargePages()); }
Vec2 DeviceSize() { return deviceSize; }
float PixelScale() { return std::min(deviceSize.x / smallest.x, deviceSize.y / smallest.y); }
Vec2 Size() { return deviceSize / PixelScale(); }
void SetInsets(const Insets& pixels) { insets = pixels; }
Rect SafeArea() {
    const Vec2 all = deviceSize - Vec2{insets.left + insets.right, insets.top + insets.bottom};
    return {insets.left / PixelScale(), insets.bottom / PixelScale(), all.x / PixelScale(), all.y / PixelScale()};
}
bool IsLandscape() { return deviceSize.x >= deviceSize.y; }

float ZoomFor(Vec2 room) {
    constexpr float readable = 0.1f; // millimetres per game pixel
    const Vec2 size = Size();
    const float largest = std::max({1.0f, size.y / smallest.y, readable * Millimetre()});
    return std::clamp(std::min(size.x / room.x, size.y / room.y), 1.0f, largest);
}

float Millimetre() { return Dpi() / 25.4f / PixelScale(); }
float Fingertip() { return 9 * Millimetre(); }
void SetDpi(float dpi) { givenDpi = dpi; }
float Dpi() {
    if (givenDpi > 0) return givenDpi;
    float dpi = 96;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr);
    return dpi;
}
int RefreshRate() {
    SDL_DisplayMode mode{};
    return SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetCurrentDisplayMode(0, &mode) == 0 && mode.refresh_rate ? mode.refresh_rate : 60;
}

}
