#pragma once

class Painter;

// Draws what ImGui shows. Letters are rendered once for each scale; the first pass with a new scale stretches the letters of another scale.
namespace GuiPaint {

void StartPass();
void PushScale(float scale); // selects the font until ImGui::PopFont, and the sizes of all controls until the next call
void FinishPass();
void Paint(Painter& painter); // draws the last pass
void Forget();                // releases ImGui and all letters

}
