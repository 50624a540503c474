#include "ui/tooltips/WrappedTooltip.h"
#include "ui/sound/Sounds.h"

void TooltipWrapper::OnCreated() {
    object->Need<TooltipBehaviour>().onClick.Add(this, [this] {
        if (child) child->HideAndClose();
    });
}
Templates::Instantiate TooltipWrapper::AnchoredTo(const RectTransform& anchor) {
    return [&anchor, place = anchor.Position()](SceneObject& original) -> SceneObject& {
        TooltipWrapper& wrapper = Templates::Create<TooltipWrapper>();
        wrapper.object->Need<Canvas>().DrawAsLargeAs(anchor);
        SceneObject& copy = original.Copy(wrapper.popupContainer.get());
        wrapper.object->name = copy.name + " (Wrapped)";
        wrapper.child = copy.Need<WrappedTooltip>();
        wrapper.child->SetWrapper(wrapper);
        copy.transform->SetPosition(place);
        return copy;
    };
}

void WrappedTooltip::InitBindings() {
    showAnim = ScaleShowAnim;
    hideAnim = ScaleHideAnim;
}
void WrappedTooltip::SetWrapper(TooltipWrapper& newWrapper) {
    wrapper = newWrapper;
    canvasGroup = newWrapper.selfGroup;
    CommonInitialState();
}

void TooltipInWrapper::Show(Callback onComplete) {
    BasePopup::Show(std::move(onComplete));
    if (playOpenCloseSounds) Sounds::PlayWindowOpen();
}
void TooltipInWrapper::HideAndClose(Callback onComplete) {
    const bool closes = !IsFinishingOrFinished();
    BasePopup::HideAndClose(std::move(onComplete));
    if (closes && playOpenCloseSounds) Sounds::PlayWindowClose();
}
void TooltipInWrapper::CloseRaw() {
    BasePopup::CloseRaw();
    if (wrapper) wrapper->object->Destroy();
}
void TooltipInWrapper::AutoHide() {
    if (State() == UITaskState::running) HideAndClose();
}

void WrappedTooltip::ScaleShowAnim(BasePopup& popup, Callback onComplete) {
    auto& self = static_cast<WrappedTooltip&>(popup);
    popup.transform->SetLocalScale(0);
    self.NewAnim([] {}, std::move(onComplete))
        .Append(Tweens::Scale(popup.transform, rootTargetScale, scaleTweenDuration).SetEase(Ease::OutBack));
    popup.ShowRaw();
}
void WrappedTooltip::ScaleHideAnim(BasePopup& popup, Callback onComplete) {
    auto& self = static_cast<WrappedTooltip&>(popup);
    self.NewAnim([&self] { self.HideRaw(); }, std::move(onComplete))
        .Append(Tweens::Scale(popup.transform, 0, scaleTweenDuration).SetEase(Ease::Linear));
}
