#include "rooms/DecorVariant.h"
#include "engine/draw/SceneDrawing.h"
#include "ui/events/EventSystemListener.h"

Rect DecorVariant::ScreenRect() const { return SceneDrawing::ScreenRect(object->Need<BoxCollider>()); }
bool DecorVariant::IsSeenAt(Vec2 screenPoint) const {
    auto isSolid = [&](const SpriteRenderer* picture) { return SceneDrawing::IsSolidAt(*picture, screenPoint); };
    return hasPanes || std::ranges::any_of(object->GetAllInChildren<SpriteRenderer>(), isSolid); // a thing can have several copies
}
void DecorVariant::OnPointerClick(PointerEvent& event) {
    if (event.dragging) return; // a drag isn't a tap; in a narrow window, it moves the camera
    if (event.hit) return;      // a tap that closes the list of prizes in front of the room
    if (auto* seen = UIEventUtils::SeenAt<DecorVariant>(event.position)) seen->onClick();
}

void DecorVariant::PlaySelectAnim(bool scaleAnim) {
    if (scaleAnim) PlaySelectScaleAnim();
    else PlaySelectColorAnim();
}
void DecorVariant::PlaySelectScaleAnim() {
    select.Kill(true);
    transform->SetLocalScale(0.9f);
    select = Tweens::Scale(transform, 1, selectAnimDuration).SetEase(Ease::OutBack);
}
void DecorVariant::PlaySelectColorAnim() {
    select.Kill(true); // completes the previous flash, which restores the pictures' own colours
    Sequence flash = Tweens::NewSequence(this);
    for (SpriteRenderer* picture : object->GetAllInChildren<SpriteRenderer>(true)) { // a wall consists of several copies
        const Color own = picture->color;
        picture->color = {0.9f, 0.9f, 0.9f, 1};
        flash.Join(Tweens::Tint(picture, own, selectAnimDuration).SetEase(Ease::OutBack));
    }
    select = flash;
}

void DecorVariantIcon::Init(const SpriteRef& iconSprite, bool isSurface) {
    icon->sprite = iconSprite;
    if (isSurface) icon->transform->SetLocalScale(surfaceScale);
    button->onClick.Add(this, [this] { onClicked(); });
}

void DecorAnim::PlayRunAnim() {
    if (!animator) return;
    animator->Play("idle");
    runOnUpdate = true;
}
void DecorAnim::ApplyPendingRun() {
    if (std::exchange(runOnUpdate, false) && animator) animator->Play("run");
}
