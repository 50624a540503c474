#pragma once
#include "engine/draw/Label.h"
#include "engine/motion/Tween.h"
#include "ui/screens/UiBase.h"
#include "ui/widgets/Btn.h"

// Short forms for single tweens, used by older screens.
namespace UIHelper {
using Callback = std::function<void()>;
Tween TweenUIElementPosition(RectTransform& rect, Vec2 newPos, Ease ease, float duration, float delay = 0, Callback onComplete = {});
Tween TweenUIElementPosition2(Transform& transform, Vec3 newPos, Ease ease, float duration, float delay = 0, Callback onComplete = {});
Tween TweenUIElementScale(Transform& transform, float scale, Ease ease, float duration, float delay = 0, Callback onComplete = {});
Tween TweenUIElementColor(Image& image, const Color& targetColor, float duration, float delay = 0, Callback onComplete = {});
}

// Base of a few older popups: a veil darkens the screen, and a panel grows to its full size. New popups use CommonPopup instead.
class UIPopupBase : public UiBase {
public:
    float tweenDuration = 0.25f; // seconds
    Ref<RectTransform> panelRoot;
    Optional<Btn> closeBtn;
    Ref<Btn> blackVeil;
    Optional<Label> title;
    FIELDS(tweenDuration, panelRoot, closeBtn, blackVeil, title)

    void TweenIn();
    void TweenOut(std::function<void()> onClose);
    void TweenOutAndClose();
    void CloseUI() override;

private:
    float initialScale = -1; // the panel's scale when the popup is first shown
    Color veilColor;         // the veil's colour when the popup is first shown
};
