#include "ui/adm/AdmBg.h"
#include "engine/draw/Screen.h"

AdmBg& AdmBg::Init(const UITaskRef& parent) {
    if (parent) parent->onFinish.Add(this, [this] { object->Destroy(); });
    return *this;
}
AdmBg& AdmBg::SetSize(Vec2 size, const GUIScale& scale) {
    const Rect safe = Screen::SafeArea();
    pane->SetAnchoredPosition({safe.x, safe.Top() - Screen::Size().y});
    pane->SetSizeDelta(size * (scale.GetScale() / Screen::PixelScale()));
    return *this;
}
