#pragma once
#include <string>
#include "engine/Math.h"

// Boxes and small letters for the developers' controls. Places are pixels of the device from the upper left. Letters are
// drawn once for each scale; the first of a new one are stretched until the next pass.
namespace GuiPaint {

constexpr float letterSize = 13;                        // units

void Box(const Rect& place, const Color& color, float corner = 0);
void Write(Vec2 at, const std::string& text, const Color& color, float scale, float breakAt = 0);      // 0: on one line
Vec2 Measure(const std::string& text, float scale, float breakAt = 0);
void PushClip(const Rect& place);
void PopClip();

void StartPass();                                       // by the first of these; a pass that draws nothing costs nothing
void PushLetters(float scale);                          // for who calls the library itself
void FinishPass();
void Paint();                                           // into the window or picture; what the last pass has drawn
void Forget();                                          // the library and all letters

}
