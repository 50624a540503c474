#include "ui/effects/TutorialFXShading.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/motion/Tween.h"
#include "ui/tasks/SimpleUITask.h"

// ---- the shade

void FillBetween(Painter& painter, std::span<const Vec2> inner, std::span<const Vec2> outer, const Color& innerColor,
                 const Color& outerColor) {
    auto corner = [&](Vec2 place, const Color& color) {
        const Vec2 device = painter.Space() * place;
        const float opacity = std::clamp(color.a * painter.opacity, 0.0f, 1.0f);
        auto byte = [&](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * opacity * 255 + 0.5f); };
        return Vertex{device.x, device.y, byte(color.r), byte(color.g), byte(color.b), byte(1), 0.5f, 0.5f};
    };
    for (size_t i = 0; i < inner.size(); ++i) {
        const size_t next = (i + 1) % inner.size();
        const Vertex a = corner(inner[i], innerColor), b = corner(inner[next], innerColor);
        const Vertex c = corner(outer[next], outerColor), d = corner(outer[i], outerColor);
        painter.Triangles(Painter::White(), std::array{a, b, c, a, c, d});
    }
}

void TutorialFXShadingOverlay::Draw(Painter& painter) {
    const Rect whole = static_cast<RectTransform*>(transform)->LocalRect();
    const Vec2 middle{whole.x + xPos * whole.width, whole.y + yPos * whole.height};
    // At radius 1 the rim goes through the corners of what the light was fitted to: all of that is bright.
    const Vec2 unit = Vec2{whole.width / xScale, whole.height / yScale} * std::numbers::sqrt2_v<float>;
    if (whole.IsEmpty() || unit.x <= 0 || unit.y <= 0) return;
    // Nothing is clipped: cut triangles would leave pinholes of light. What would lie outside is pushed to the edge.
    auto ring = [&](float size) {
        std::array<Vec2, 72> outline;
        for (size_t i = 0; i < outline.size(); ++i) {
            const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / static_cast<float>(outline.size());
            const Vec2 point = middle + unit * Vec2{std::cos(angle), std::sin(angle)} * size;
            outline[i] = {std::clamp(point.x, whole.x, whole.Right()), std::clamp(point.y, whole.y, whole.Top())};
        }
        return outline;
    };
    const float rim = radius + fading, beyond = rim + 10 * std::max(whole.width / unit.x, whole.height / unit.y);
    if (transparentColor.a > 0) FillBetween(painter, ring(0), ring(radius), transparentColor * color, transparentColor * color);
    FillBetween(painter, ring(radius), ring(rim), transparentColor * color, baseColor * color);
    FillBetween(painter, ring(rim), ring(beyond), baseColor * color, baseColor * color);
}

// ---- the arrows

void TutorialFXPointers::SetSide(Side side) {
    for (auto& [arrow, its] : {std::pair(left, Side::left), {top, Side::top}, {right, Side::right}, {bottom, Side::bottom}})
        if (arrow) arrow->SetActive(its == side);
}

// ---- what is lit

Rect PlaceOnScreen(const Transform& thing) {
    auto* onCanvas = dynamic_cast<const RectTransform*>(&thing);
    return onCanvas ? onCanvas->WorldRect() : SceneDrawing::ScreenRect(thing.object->Need<BoxCollider>());
}

UITaskRef TutorialFXShading::ShowHighlightTask(Highlight highlight) {
    return SimpleUITask::New([self = Ref(this), highlight = std::move(highlight)](SimpleUITask::Finished finished) {
        if (!self) return finished();
        self->ShowHighlight(highlight);
        self->finishTask = std::move(finished);
    });
}

void TutorialFXShading::ShowHighlight(Highlight highlight) {
    if (!highlight.highlighted) throw NullReferenceError("Nothing to highlight");
    static_cast<void>(PlaceOnScreen(*highlight.highlighted));       // what has no place fails here, before anything is dark
    if (object->IsActive()) End();                      // whoever waits for the one before goes on
    object->SetActive(true);
    current = std::move(highlight);
    Fit();
    auto point = [this] {
        if (pointers) pointers->SetSide(current->tutorialPointerSide);
    };
    Tweens::Kill(this);
    if (current->useAnimation) return FadeTo(1, point);
    SetLit(1);
    point();
}
void TutorialFXShading::HideHighlight() {
    if (!current) return;
    const Highlight hidden = *std::exchange(current, std::nullopt);
    tellTapped = hidden.onClickHandler;
    if (pointers) pointers->SetSide(Side::none);
    if (hidden.useAnimation) return FadeTo(0, [this] { End(); });
    End();
}
// Whoever hears of it may show the next one.
void TutorialFXShading::End() {
    current.reset();
    Tweens::Kill(this);
    SetLit(0);
    object->SetActive(false);
    const auto tell = std::exchange(tellTapped, nullptr), finish = std::exchange(finishTask, nullptr);
    if (tell) tell();
    if (finish) finish();
}

void TutorialFXShading::OnPointerClick(PointerEvent& event) {
    if (!current) return;
    const Transform* area = current->clickArea ? current->clickArea.get() : current->highlighted.get();
    if (area && PlaceOnScreen(*area).Contains(event.position)) HideHighlight();
}
void TutorialFXShading::OnEnabled() {
    if (pointers) pointers->SetSide(Side::none);
}
void TutorialFXShading::OnUpdate() {
    if (!current) return;
    if (current->highlighted) Fit();
    else End();                                         // it has gone: nobody must be locked in
}

// The light follows what it is for, and so does the arrow.
void TutorialFXShading::Fit() {
    auto& fx = object->Need<TutorialFXShadingOverlay>();
    const Rect own = static_cast<RectTransform*>(transform)->WorldRect(), place = PlaceOnScreen(*current->highlighted);
    if (own.IsEmpty() || place.IsEmpty()) return;
    const Vec2 middle = place.Center();
    fx.xPos = (middle.x - own.x) / own.width;
    fx.yPos = (middle.y - own.y) / own.height;
    fx.xScale = own.width / (place.width / 2);
    fx.yScale = own.height / (place.height / 2);
    if (!pointers) return;
    const Side side = current->tutorialPointerSide;
    pointers->transform->SetPosition({side == Side::left    ? place.x
                                      : side == Side::right ? place.Right()
                                                            : middle.x,
                                      side == Side::bottom ? place.y
                                      : side == Side::top  ? place.Top()
                                                           : middle.y});
}

void TutorialFXShading::SetLit(float newLit) {
    constexpr float maxRadius = 3;
    auto& fx = object->Need<TutorialFXShadingOverlay>();
    lit = newLit;
    fx.radius = Lerp(maxRadius, 1, lit);
    fx.baseColor = Lerp(transparentColor, baseColor, lit);
    fx.transparentColor = transparentColor;
}
void TutorialFXShading::FadeTo(float newLit, std::function<void()> onComplete) {
    Tweens::Kill(this);
    Tweens::Between(this, lit, newLit, 0.8f, [this](float value) { SetLit(value); })
        .SetEase(Ease::Linear)
        .OnComplete(std::move(onComplete));
}
