#include "ui/widgets/SafeArea.h"
#include "engine/EngineLog.h"
#include "engine/draw/Screen.h"

Rect SafeAreaProxy::SafeArea() {
    const Vec2 screen = Screen::Size();
    Rect r = Screen::SafeArea();
    if (overridePads) {
        const auto [left, top, right, bottom] = *overridePads;
        r = {left * screen.x, bottom * screen.y, (1 - left - right) * screen.x, (1 - top - bottom) * screen.y};
    }
    if (mode != Mode::forceIos) return r;
    const float x = 0.5f * r.x, y = 0.2f * r.y; // iOS reports wider margins than the game needs
    return {x, y, screen.x - x - 0.5f * (screen.x - r.Right()), screen.y - y - 0.2f * (screen.y - r.Top())};
}
void SafeAreaProxy::SetMode(Mode newMode) {
    mode = newMode;
    onChanged();
}
void SafeAreaProxy::SetOverridePads(std::optional<Pads> newPads) {
    overridePads = newPads;
    onChanged();
}

void ScreenCorner::OnLateUpdate() {
    const Rect safe = SafeAreaProxy::SafeArea();
    const float zoom = Screen::ZoomFor(mapRoom);
    transform->SetPosition(Vec2{safe.x, safe.Top()} + at * zoom);
    const float scale = zoom / transform->Root().LocalScale().x;
    // Sets the scale only when a different one is needed, so that animations can scale this object in between.
    if (scale != fittedScale) transform->SetLocalScale(fittedScale = scale);
}

void SafeAreaContainer::OnLateUpdate() {
    if (fittedTo != Screen::SafeArea()) OnCreated();
}
void SafeAreaContainer::OnCreated() {
    const Vec2 screen = Screen::Size();
    const bool isGiven = safeArea != std::array<float, 4>{};
    const Rect r = isGiven ? Rect{safeArea[0], safeArea[1], safeArea[2], safeArea[3]} : Screen::SafeArea();
    fittedTo = Screen::SafeArea();
    if (r == Rect{}) return;
    GetRectTransform().SetAnchors({r.x / screen.x, r.y / screen.y}, {r.Right() / screen.x, r.Top() / screen.y});
    EngineLog::Write(
        LogLevel::info, "",
        fmt::format("safeArea x: {}, y: {}, W: {}, H: {}, screen W: {}, H: {}", r.x, r.y, r.width, r.height, screen.x, screen.y));
}
