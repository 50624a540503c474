#pragma once
#include <string>
#include "engine/Math.h"

// Draws boxes and small letters for the developers' controls. Places are in device pixels from the upper left. Letters are rendered once
// for each scale; the first pass with a new scale stretches the letters of another scale.
namespace GuiPaint {

constexpr float letterSize = 13;                        // height of the letters at scale 1, in pixels

void Box(const Rect& place, const Color& color, float corner = 0);
void Write(Vec2 at, const std::string& text, const Color& color, float scale, float breakAt = 0);      // breakAt 0: on one line
Vec2 Measure(const std::string& text, float scale, float breakAt = 0);
void PushClip(const Rect& place);
void PopClip();

void StartPass();                                       // the functions above call it when they first draw something in a frame
void PushLetters(float scale);                          // selects the font for code that calls ImGui itself
void FinishPass();
void Paint();                                           // draws the last pass into the window or image
void Forget();                                          // releases ImGui and all letters

}
