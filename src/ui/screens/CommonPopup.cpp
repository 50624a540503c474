#include "ui/screens/CommonPopup.h"
#include "engine/draw/Canvas.h"
#include "ui/screens/Templates.h"

void CommonPopup::HideCloseButton() { root->object->Find("closeBtn")->SetActive(false); }
void CommonPopup::HideTitle() { root->object->Find("ribbon")->SetActive(false); }

void CommonPopup::InitBindings() {
    initialState = CommonInitialState;
    if (!animator) {
        showAnim = ScaleShowAnim;
        hideAnim = ScaleHideAnim;
        return;
    }
    if (animator->IsEnabled()) throw InvalidOperationError("Popup Animator should be disabled in editor!");
    showAnim = AnimatorShowAnim;
    hideAnim = AnimatorHideAnim;
}

Button& CommonPopup::GetBlackVeil() const {
    if (!blackVeil) throw NullReferenceError(FormatMessage("No blackVeil defined"));
    return *blackVeil;
}
RectTransform& CommonPopup::GetRoot() const {
    if (!root) throw NullReferenceError(FormatMessage("No root defined"));
    return *root;
}
Image& CommonPopup::VeilImage() const {
    Image* image = GetBlackVeil().TargetImage();
    if (!image) throw NullReferenceError(FormatMessage("No image on blackVeil"));
    return *image;
}

void CommonPopup::SetInteractable(bool interactable) {
    BasePopup::SetInteractable(interactable);
    GetBlackVeil().object->GetOrAdd<CanvasGroup>().blocksRaycasts = interactable;
    GetRoot().object->GetOrAdd<CanvasGroup>().blocksRaycasts = interactable;
}

void CommonPopup::CommonInitialState(BasePopup& popup) {
    Of(popup).GetBlackVeil().transform->SetLocalScale(0);
    Of(popup).GetRoot().SetLocalScale(0);
}

// ---- the bounce

// 3 % too large on its way: the tallest popups just fit the screen.
static float Swing(float t) {
    constexpr float back = 0.88f;
    const float left = t - 1;
    return 1 + (back + 1) * left * left * left + back * left * left;
}
void CommonPopup::ScaleShowAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    Sequence anim = self.NewAnim([&self] { self.SetInteractable(true); }, std::move(onComplete));
    self.SetInteractable(false);
    Image& veil = self.VeilImage();
    if (!self.veilColor) self.veilColor = veil.color;
    veil.color = self.veilColor->WithAlpha(0);
    self.GetBlackVeil().transform->SetLocalScale(1);
    self.GetRoot().SetLocalScale(0);
    anim.Join(Tweens::Scale(&self.GetRoot(), rootTargetScale, scaleTweenDuration).SetCurve(Swing));
    anim.Join(Tweens::Tint(&veil, *self.veilColor, scaleTweenDuration));
    self.ShowRaw();
}
void CommonPopup::ScaleHideAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    Sequence anim = self.NewAnim([&self] { self.HideRaw(); }, std::move(onComplete));
    self.SetInteractable(false);
    anim.Join(Tweens::Scale(&self.GetRoot(), 0, scaleTweenDuration).SetEase(Ease::Linear));
    Image& veil = self.VeilImage();
    anim.Join(Tweens::Tint(&veil, veil.color.WithAlpha(0), scaleTweenDuration));
}

// ---- clips

void CommonPopup::OnAnimationCall(const std::string& operation) {
    if (operation == "OnAnimOpened") OnAnimOpened();
    else if (operation == "OnAnimClosed") OnAnimClosed();
}

void CommonPopup::PlayTrigger(const std::string& trigger, Listeners<>& end, Callback atEnd, Callback onComplete) {
    TakeOverAnim(std::move(onComplete));
    onAnimOpened.Remove(clipEnd);                       // of the animation before this one
    onAnimClosed.Remove(clipEnd);
    clipEnd = end.Add(this, [this, &end, atEnd = std::move(atEnd)] {
        end.Remove(clipEnd);                            // a call under way keeps the list, and this function with it
        atEnd();
        AnimDone();
    });
    animator->SetEnabled(true);
    animator->SetTrigger(trigger);
}
void CommonPopup::AnimatorShowAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    self.SetInteractable(false);
    self.ShowRaw();
    self.PlayTrigger(self.animatorOpenTrigger, self.onAnimOpened, [&self] { self.SetInteractable(true); }, std::move(onComplete));
}
// Else the bright town would flash up between a present and the next popup's veil.
static void UncoverInDusk() {
    auto& dusk = Templates::Create<CanvasGroup>("Dusk");
    Tweens::Fade(&dusk, 0, 0.3f).SetDelay(0.4f).OnComplete([&dusk] { dusk.object->Destroy(); });
}
void CommonPopup::AnimatorHideAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    self.SetInteractable(false);
    UncoverInDusk();
    self.PlayTrigger(self.animatorCloseTrigger, self.onAnimClosed, [&self] { self.HideRaw(); }, std::move(onComplete));
}
