#pragma once
#include "engine/Math.h"

// What the player looks at. The game always sees at least 1920 × 1080 pixels in the window's own shape: canvases, the
// pointer and everything on the UI count in these, from the lower left corner.
namespace Screen {

constexpr Vec2 smallest = {1920, 1080};

Vec2 Size();                                    // in the game's pixels
float PixelScale();                             // pixels of the device for one of the game's
bool IsDense();                                 // so many of them that pictures of twice the size are worth their memory
Vec2 DeviceSize();
Rect SafeArea();                                // no notch, no round corner
// Everything is drawn for the smallest screen. What needs only so much room may be larger where there is more: in a tall window as
// large as in a wide one of its height, and on a phone until it can be read. From 1 on.
float ZoomFor(Vec2 room);
float Millimetre();                             // in the game's pixels
float Fingertip();                              // so large is what a finger hits
float Dpi();                                    // pixels of the device in an inch
int RefreshRate();
bool IsLandscape();
bool HasFullScreen();                           // some phones' browsers have none
bool IsFullScreen();
void SetFullScreen(bool on);

// By the window; by tests, which have none. Insets are what a notch takes away, in pixels of the device.
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
};
void SetDeviceSize(Vec2 pixels);
void SetInsets(const Insets& pixels);
void SetDpi(float dpi);                         // 0: the system knows it

}
