#include "ui/screens/UIPopupBase.h"
#include "engine/EngineLog.h"
#include "ui/sound/Sounds.h"

namespace UIHelper {

static Tween Set(Tween tween, float delay, Callback onComplete) {
    tween.SetDelay(delay).KeepPace(); // because most of these screens take no taps until the tween has ended
    if (onComplete) tween.OnComplete(std::move(onComplete));
    return tween;
}
Tween TweenUIElementPosition(RectTransform& rect, Vec2 newPos, Ease ease, float duration, float delay, Callback onComplete) {
    return Set(Tweens::AnchorMove(&rect, newPos, duration).SetEase(ease), delay, std::move(onComplete));
}
Tween TweenUIElementPosition2(Transform& transform, Vec3 newPos, Ease ease, float duration, float delay, Callback onComplete) {
    return Set(Tweens::Move(&transform, newPos, duration).SetEase(ease), delay, std::move(onComplete));
}
Tween TweenUIElementScale(Transform& transform, float scale, Ease ease, float duration, float delay, Callback onComplete) {
    return Set(Tweens::Scale(&transform, scale, duration).SetEase(ease), delay, std::move(onComplete));
}
Tween TweenUIElementColor(Image& image, const Color& targetColor, float duration, float delay, Callback onComplete) {
    return Set(Tweens::Tint(&image, targetColor, duration), delay, std::move(onComplete));
}

}

void UIPopupBase::TweenIn() {
    EngineLog::Breadcrumb("ui.popupShow", Name());
    Image& veil = *blackVeil->TargetImage();
    if (initialScale < 0) {
        initialScale = panelRoot->LocalScale().x;
        veilColor = veil.color;
    }
    SetInteractable(false);
    veil.color = veilColor.WithAlpha(0);
    panelRoot->SetLocalScale(0);
    UIHelper::TweenUIElementScale(*panelRoot, initialScale, Ease::OutBack, tweenDuration, 0, [this] { SetInteractable(true); });
    UIHelper::TweenUIElementColor(veil, veilColor, tweenDuration);
    Sounds::PlayWindowClose(); // the sounds of opening and closing are swapped on purpose
}
void UIPopupBase::TweenOut(std::function<void()> onClose) {
    SetInteractable(false);
    Tweens::Kill(panelRoot.get()); // the panel may still be growing
    UIHelper::TweenUIElementScale(*panelRoot, 0, Ease::Linear, tweenDuration, 0, std::move(onClose));
    Image& veil = *blackVeil->TargetImage();
    UIHelper::TweenUIElementColor(veil, veil.color.WithAlpha(0), tweenDuration);
    Sounds::PlayWindowOpen();
}
void UIPopupBase::TweenOutAndClose() {
    TweenOut([this] { CloseUI(); });
}
void UIPopupBase::CloseUI() {
    if (!IsDestroyed()) EngineLog::Breadcrumb("ui.popupClose", Name());
    UiBase::CloseUI();
}
