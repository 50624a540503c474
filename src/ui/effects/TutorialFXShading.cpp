#include "ui/effects/TutorialFXShading.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "ui/tasks/SimpleUITask.h"

// ---- the shade

void TutorialFXShadingOverlay::Draw(Painter& painter) {
    const Rect whole = GetRectTransform().LocalRect();
    const Vec2 middle{whole.x + xPos * whole.width, whole.y + yPos * whole.height};
    // At radius 1 the spot's edge passes through the corners of the element that it was fitted to: all of the element is bright.
    const Vec2 unit = Vec2{whole.width / xScale, whole.height / yScale} * std::numbers::sqrt2_v<float>;
    if (whole.IsEmpty() || unit.x <= 0 || unit.y <= 0) return;
    // Points outside the shade are moved to its edge. Clipping the triangles instead would leave pinholes of light.
    auto ring = [&](float size) {
        std::array<Vec2, 72> outline;
        for (size_t i = 0; i < outline.size(); ++i) {
            const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / static_cast<float>(outline.size());
            const Vec2 point = middle + unit * Vec2{std::cos(angle), std::sin(angle)} * size;
            outline[i] = {std::clamp(point.x, whole.x, whole.Right()), std::clamp(point.y, whole.y, whole.Top())};
        }
        return outline;
    };
    auto fill = [&](float from, float to, const Color& inner, const Color& outer) {
        const auto near = ring(from), far = ring(to);
        for (size_t i = 0; i < near.size(); ++i) {
            const size_t next = (i + 1) % near.size();
            painter.Fill(std::array{near[i], near[next], far[next], far[i]}, {inner * color, inner * color, outer * color, outer * color});
        }
    };
    const float rim = radius + fading, beyond = rim + 10 * std::max(whole.width / unit.x, whole.height / unit.y);
    if (transparentColor.a > 0) fill(0, radius, transparentColor, transparentColor);
    fill(radius, rim, transparentColor, baseColor);
    fill(rim, beyond, baseColor, baseColor);
}

// ---- the arrows

void TutorialFXPointers::SetSide(Side side) {
    for (auto& [arrow, its] : {std::pair(left, Side::left), {top, Side::top}, {right, Side::right}, {bottom, Side::bottom}})
        if (arrow) arrow->SetActive(its == side);
}

// ---- the highlight

Rect PlaceOnScreen(const Transform& thing) {
    auto* onCanvas = dynamic_cast<const RectTransform*>(&thing);
    return onCanvas ? onCanvas->WorldRect() : SceneDrawing::ScreenRect(thing.object->Need<BoxCollider>());
}

UITaskRef TutorialFXShading::ShowHighlightTask(Highlight highlight) {
    return SimpleUITask::New([self = Ref(this), highlight = std::move(highlight)](SimpleUITask::Finished finished) {
        if (!self || !highlight.highlighted) return finished(); // the element was destroyed before the task could start
        self->ShowHighlight(highlight);
        self->finishTask = std::move(finished);
    });
}

void TutorialFXShading::ShowHighlight(Highlight highlight) {
    if (!highlight.highlighted) throw NullReferenceError("The element to highlight doesn't exist");
    // Throws, before anything gets dark, if the element is neither on a canvas nor has a BoxCollider.
    static_cast<void>(PlaceOnScreen(*highlight.highlighted));
    if (object->IsActive()) End(); // ends the previous highlight, so that tasks waiting for it continue
    object->SetActive(true);
    current = std::move(highlight);
    SetLit(current->useAnimation ? 0 : 1);
    Fit();
    if (current->useAnimation) FadeTo(1);
}
void TutorialFXShading::HideHighlight() {
    if (!current) return;
    const Highlight hidden = *std::exchange(current, std::nullopt);
    tellTapped = hidden.onClickHandler;
    if (pointers) pointers->SetSide(Side::none);
    if (hidden.useAnimation) FadeTo(0).OnComplete([this] { End(); });
    else End();
}
// Runs the callbacks last, because they may show the next highlight.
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
    if (!area) return;
    const Rect place = PlaceOnScreen(*area), own = GetRectTransform().WorldRect();
    // If the element isn't visible, the player can't tap it, so a tap anywhere counts.
    const bool isSeen = area->object->IsActiveInTree() && !place.Intersection(own).IsEmpty();
    const float least = event.pointer == 0 ? 0 : Screen::Fingertip(); // a finger may miss by a little, the mouse may not
    const Vec2 beside{std::max((least - place.width) / 2, 0.0f), std::max((least - place.height) / 2, 0.0f)};
    const Rect hit{place.x - beside.x, place.y - beside.y, place.width + 2 * beside.x, place.height + 2 * beside.y};
    if (!isSeen || hit.Contains(event.position)) HideHighlight();
}
void TutorialFXShading::OnLateUpdate() {
    if (!current) return;
    if (current->highlighted) Fit();
    else End(); // the element was destroyed, so a tap on it could never end the highlight
}
void TutorialFXShading::OnDestroyed() {
    if (const auto finish = std::exchange(finishTask, nullptr)) finish(); // another screen's queue may be waiting for this task
}

// Moves the spot and the arrow to the element.
void TutorialFXShading::Fit() {
    auto& fx = object->Need<TutorialFXShadingOverlay>();
    const Rect own = GetRectTransform().WorldRect(), place = PlaceOnScreen(*current->highlighted);
    const Side side = current->tutorialPointerSide;
    if (pointers) pointers->SetSide(lit < 1 || place.IsEmpty() ? Side::none : side); // no arrow until the spot has narrowed
    if (own.IsEmpty() || place.IsEmpty()) return;
    const Vec2 middle = place.Center();
    fx.xPos = (middle.x - own.x) / own.width;
    fx.yPos = (middle.y - own.y) / own.height;
    fx.xScale = own.width / (place.width / 2);
    fx.yScale = own.height / (place.height / 2);
    if (!pointers) return;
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
Tween TutorialFXShading::FadeTo(float newLit) {
    Tweens::Kill(this);
    return Tweens::Between(this, lit, newLit, 0.8f, [this](float value) { SetLit(value); }).SetEase(Ease::Linear);
}
