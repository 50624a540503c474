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
float Dpi();
int RefreshRate();
bool IsLandscape();
bool IsFullScreen();
void SetFullScreen(bool on);

void SetDeviceSize(Vec2 pixels);                // by the window; by tests, which have none

}
