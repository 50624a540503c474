#pragma once
#include <string>
#include "engine/Math.h"

// Draws boxes and small letters for the developers' controls. Places are in device pixels from the upper left. Letters are rendered once
// for each scale; the first pass with a new scale stretches the letters of another scale.
namespace GuiPaint {

constexpr float letterSize = 13;                        // in units of the scale

void Box(const Rect& place, const Color& color, float corner = 0);
void Write(Vec2 at, const std::string& text, const Color& color, float scale, float breakAt = 0);      // breakAt 0: on one line
Vec2 Measure(const std::string& text, float scale, float breakAt = 0);
void PushClip(const Rect& place);
void PopClip();

void StartPass();                                       // called by the functions above; so a pass that draws nothing costs nothing
void PushLetters(float scale);                          // for code that calls ImGui itself
void FinishPass();
void Paint();                                           // draws the last pass into the window or image
void Forget();                                          // releases ImGui and all letters

}
