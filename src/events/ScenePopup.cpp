#include "events/ScenePopup.h"
#include "engine/draw/Canvas.h"
#include "engine/motion/Tween.h"

void ScenePopup::InitBindings() {
    initialState = [this](BasePopup&) { // invisible while it waits for its turn
        object->GetOrAdd<CanvasGroup>().alpha = 0;
        SetInteractable(false);
    };
    auto fade = [this](float from, float to, std::function<void()> atEnd, Callback onComplete) {
        Sequence anim = NewAnim(std::move(atEnd), std::move(onComplete));
        SetInteractable(false);
        auto& group = object->GetOrAdd<CanvasGroup>();
        group.alpha = from;
        anim.Join(Tweens::Fade(&group, to, scaleTweenDuration));
    };
    showAnim = [this, fade](BasePopup&, Callback onComplete) {
        ShowRaw();
        fade(0, 1, [this] { SetInteractable(true); }, std::move(onComplete));
    };
    hideAnim = [this, fade](BasePopup&, Callback onComplete) { fade(1, 0, [this] { HideRaw(); }, std::move(onComplete)); };
}
