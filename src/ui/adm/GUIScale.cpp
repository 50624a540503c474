#include "ui/adm/GUIScale.h"
#include "engine/draw/Screen.h"
#include "engine/overlay/Gui.h"

float GUIScale::GetScaleRaw() { return Screen::Dpi() > 0 ? Screen::Dpi() / 160 : 1; }
float GUIScale::GetScale() const { return std::min(std::max(GetScaleRaw(), min), max); }
void GUIScale::SetMatrix() const {
    const Rect safe = Screen::SafeArea();
    Gui::SetScale(Vec2{safe.x, Screen::Size().y - safe.Top()} * Screen::PixelScale(), GetScale());
}
