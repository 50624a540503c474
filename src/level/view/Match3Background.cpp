#include "level/view/Match3Background.h"
#include "engine/motion/Tween.h"

void Match3Background::OnCreated() {
    if (Camera* camera = Camera::Main()) canvas->SetCamera(camera, 35);
}
void Match3Background::Shade() { Tweens::Fade(dark.get(), darkness, shadeTime); }
void Match3Background::UnShade(std::function<void()> callback) {
    Tween tween = Tweens::Fade(dark.get(), 0, shadeTime);
    if (callback) tween.OnComplete(std::move(callback));
}
void Match3Background::AppearOverField(float duration) {
    canvas->sortingOrder = appearOverFieldOrder;
    place->Show("win");
    place->transform->SetLocalScale(1.07f);
    Tweens::Scale(place->transform, 1, 3).SetEase(Ease::OutQuad); // the picture shrinks, as if the viewer moved back
    canvasGroup->alpha = 0;
    Tweens::Fade(canvasGroup.get(), 1, duration).SetEase(Ease::InQuad); // the board stays visible until the picture covers it
}
