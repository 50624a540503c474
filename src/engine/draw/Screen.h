#pragma once
#include "engine/Math.h"

// The screen as the game sees it: at least 1920 × 1080 pixels, with the window's aspect ratio. Canvases, the pointer and the whole UI use
// these pixels ("the game's pixels"), counted from the lower left corner.
namespace Screen {

constexpr Vec2 smallest = {1920, 1080};

Vec2 Size();        // size of the screen in the game's pixels
float PixelScale(); // device pixels per game pixel
Vec2 DeviceSize();
// Whether the resolution is high enough for images of twice the size. Images that cover the screen, such as rooms, need it sooner:
// an upright phone enlarges them until they are as high as its screen.
bool IsDense(bool covers = false);
// Chooses the size of the images that cover the screen. Called only when the window opens: a phone that is turned later keeps them, because
// it would have to download the others, and show gaps until then.
void ChooseCovers();
Rect SafeArea(); // the area without notches and rounded corners
// Contents are designed for a screen of the size `smallest`. Returns the factor (1 or more) by which contents of the size `room`
// can be enlarged and still fit on this screen. They become at most as large as in a wide window of the same height; on a phone,
// they may become larger, until they can be read easily.
float ZoomFor(Vec2 room);
float Millimetre(); // length of a millimetre, in the game's pixels
float Fingertip();  // size of the area that a finger touches, in the game's pixels
float Dpi();        // device pixels per inch
int RefreshRate();
bool IsLandscape();
bool HasFullScreen(); // some browsers on phones have none
bool IsFullScreen();
void SetFullScreen(bool on);

// The widths of the areas that a notch covers, in device pixels.
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
};
// The window and the web page call these three functions. Tests have neither, so they call them directly.
void SetDeviceSize(Vec2 pixels);
void SetInsets(const Insets& pixels);
void SetDpi(float dpi); // 0: uses the system's value

}
