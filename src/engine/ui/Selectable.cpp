#include "engine/ui/Selectable.h"
#include "engine/Clock.h"

Image* Selectable::TargetImage() const { return target ? target.get() : object->Get<Image>(); }

void Selectable::SetSprite(SpriteRef sprite) {
    normal = std::move(sprite);
    knowsNormal = true;
    Show();
}

void Selectable::SetInteractable(bool value) {
    interactable = value;
    Show();
}
bool Selectable::IsInteractable() const { return interactable && CanvasGroup::At(transform).interactable; }

void Selectable::OnPointerDown(PointerEvent& event) {
    if (event.button != 0) return;
    isPressed = true;
    Show();
}
void Selectable::OnPointerUp(PointerEvent&) {
    isPressed = false;
    Show();
}
void Selectable::OnPointerEnter(PointerEvent&) {
    isOver = true;
    Show();
}
void Selectable::OnPointerExit(PointerEvent&) {
    isOver = false;
    Show();
}
void Selectable::OnSelect(bool selected) {
    isSelected = selected;
    Show();
}
void Selectable::OnEnabled() {
    restScale = lastScale = transform->LocalScale().x;
    isOver = isPressed = false;
    state = State::normal;
    Show();
}
void Selectable::OnDisabled() {
    if (state == State::pressed && isShrunk) transform->SetLocalScale(restScale);
    isOver = isPressed = false;
}
void Selectable::OnUpdate() {
    lastScale = transform->LocalScale().x;
    if ((state == State::disabled) == IsInteractable()) Show();
}

Selectable::State Selectable::FindState() const {
    if (!IsInteractable()) return State::disabled;
    if (isOver) return isPressed ? State::pressed : State::highlighted;
    return isSelected ? State::selected : State::normal;
}

void Selectable::Show() {
    const State before = std::exchange(state, FindState());
    if ((before == State::pressed) != (state == State::pressed)) AnimatePress();
    Image* image = TargetImage();
    if (!image) return;
    if (!std::exchange(knowsNormal, true)) normal = image->sprite;
    const SpriteRef& own = state == State::pressed       ? looks.pressed
                           : state == State::highlighted ? looks.highlighted
                           : state == State::selected    ? looks.selected
                           : state == State::disabled    ? looks.disabled
                                                         : normal;
    image->sprite = own ? own : normal;
    // Only `interactable` makes a control grey: while a popup opens, its CanvasGroup may disable all buttons, but they keep their colours.
    if (greyWhenDisabled && (before == State::disabled || state == State::disabled)) image->grey = !interactable && !looks.disabled;
}

void Selectable::AnimatePress() {
    if (pressedScale == 1) return;
    const bool isDown = state == State::pressed;
    // Measured only while the control is at rest: otherwise a quick second tap, or a tap while it grows, would shrink it permanently.
    if (isDown && !press.IsActive()) {
        restScale = transform->LocalScale().x;
        isShrunk = restScale == lastScale;
    }
    if (!isShrunk) return;
    press.Kill();
    press = Tweens::Scale(transform, isDown ? restScale * pressedScale : restScale, isDown ? 0.06f : 0.16f);
    press.SetEase(isDown ? Ease::OutQuad : Ease::OutBack);
}

void Button::Press() {
    if (IsActiveAndEnabled() && IsInteractable()) onClick();
}
void Button::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (event.button == 0 && IsActiveAndEnabled() && IsInteractable()) onPointerDown();
}
void Button::OnPointerClick(PointerEvent& event) {
    // A thumb that taps can slide farther than the distance at which a drag begins.
    const bool isSwipe = (event.position - event.pressPosition).Length() > 2 * Pointer::DragThreshold();
    if (event.button != 0 || IsByMistake(event.quietBefore) || (isCostly && isSwipe)) return;
    pressedAt = shownFor;
    Press();
}
bool Button::IsByMistake(float quietBefore) const {
    constexpr float doubleTap = 0.4f, isNew = 2; // seconds
    return isCostly && (std::min(shownFor, shownFor - pressedAt) < doubleTap || (shownFor < isNew && quietBefore < doubleTap));
}
bool Button::IsTooEarly() const { return IsByMistake(Pointer::QuietFor()); }
void Button::OnEnabled() {
    Selectable::OnEnabled();
    shownFor = 0;
    pressedAt = -1;
}
void Button::OnUpdate() {
    Selectable::OnUpdate();
    // A popup that waits for its pictures or its turn has no size.
    if (isCostly && GetRectTransform().WorldRect().width > 0) shownFor += Clock::PacedFrameTime();
}
