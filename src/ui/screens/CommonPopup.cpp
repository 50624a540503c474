#include "ui/screens/CommonPopup.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Layout.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/SafeArea.h"
#include "ui/widgets/SmallViews.h"
#include "ui/widgets/WhenUpright.h"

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

// ---- the window's size

void CommonPopup::SetInitialState() {
    if (root) designedPlace = root->AnchoredPosition();
    BasePopup::SetInitialState();
}
void CommonPopup::Show(Callback onComplete) {
    FitToScreen();
    BasePopup::Show(std::move(onComplete));
}
void CommonPopup::OnLateUpdate() {
    if (fittedTo != Screen::Size()) FitToScreen();
}

// Extends the area that the window needs, in the window's own coordinates, by one of its parts: the ribbon, buttons, a character beside
// it. These don't count: scenery that lets taps through, a counter in the corner of the screen, and glows much larger than the window.
static void Extend(const SceneObject& part, const Matrix& toWindow, Vec2 own, Vec2& low, Vec2& high) {
    auto* group = part.Get<CanvasGroup>();
    if (!part.IsActive() || part.Get<ScreenCorner>() || (group && !group->blocksRaycasts)) return;
    if (part.Get<Image>()) {
        const Rect there = part.GetRectTransform().WorldRect();
        const Vec2 from = toWindow * Vec2{there.x, there.y}, to = toWindow * Vec2{there.Right(), there.Top()};
        if (to.x - from.x < 1.3f * own.x || to.y - from.y < 1.3f * own.y) {
            low = {std::min(low.x, from.x), std::min(low.y, from.y)};
            high = {std::max(high.x, to.x), std::max(high.y, to.y)};
        }
    }
    if (part.Get<RectMask>()) return;
    for (Transform* child : part.transform->Children()) Extend(*child->object, toWindow, own, low, high);
}
static Rect NeededBy(RectTransform& window) {
    Layout::RebuildNow(window);
    // The window, its speech bubbles and the speakers may still be growing in an animation, so they are measured at full size.
    std::vector<std::pair<Transform*, Vec3>> growing{{&window, window.LocalScale()}};
    for (ComixPane* speech : window.object->GetAllInChildren<ComixPane>())
        for (auto& part : {speech->charIcon, speech->textPane}) growing.emplace_back(part->transform, part->transform->LocalScale());
    for (auto& [part, scale] : growing) part->SetLocalScale(1);
    const Rect own = window.LocalRect();
    Vec2 low{own.x, own.y}, high{own.Right(), own.Top()};
    for (Transform* part : window.Children()) Extend(*part->object, window.ToWorld().Inverse(), own.Size(), low, high);
    for (auto& [part, scale] : growing) part->SetLocalScale(scale);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void CommonPopup::ArrangeParts() { WhenUpright::Arrange(*object); }

// If the screen is too narrow for a window in the middle with a character beside it, both are moved to the side.
void CommonPopup::FitToScreen() {
    fittedTo = Screen::Size();
    ArrangeParts();
    auto* canvas = object->Get<Canvas>();
    if (!canvas || !root || root->AnchorMin() != root->AnchorMax()) return;
    constexpr float margin = 20;
    const Rect needed = NeededBy(*root);
    canvas->room = needed.Size() + Vec2{2 * margin, 2 * margin};
    canvas->FitToScreen();
    const Vec2 place = PlaceOfWindow();
    root->SetAnchoredPosition(place);
    if (transform->LocalScale().x == 1) return; // the screen has the size that the popup was designed for
    const Vec2 half = GetRectTransform().Size() / 2 - Vec2{margin, margin};
    auto aside = [](float low, float high, float half) { return low < -half ? -half - low : std::min(half - high, 0.0f); };
    root->SetAnchoredPosition(place + Vec2{aside(place.x + needed.x, place.x + needed.Right(), half.x),
                                           aside(place.y + needed.y, place.y + needed.Top(), half.y)});
}

// ---- the bounce

// True if a popup has been hidden by GoIn and will return. Until then the screen stays dark.
static bool WaitsAnother() {
    return std::ranges::any_of(World::FindAll<CommonPopup>(true), [](auto* popup) { return popup->State() == UITaskState::shaded; });
}

// Overshoots by only 3 %, because the tallest popups just fit the screen.
static float Swing(float t) {
    constexpr float back = 0.88f;
    const float left = t - 1;
    return 1 + (back + 1) * left * left * left + back * left * left;
}

// If UncoverInDusk is still brightening the screen, ends that and returns how dark it is at the moment: the popup's veil begins with this.
static std::optional<float> TakeOverDusk() {
    SceneObject* dusk = World::Find("Dusk");
    if (!dusk) return std::nullopt;
    dusk->SetActive(false); // destroyed only after this frame is drawn
    dusk->Destroy();
    return dusk->Need<CanvasGroup>().alpha;
}
void CommonPopup::ScaleShowAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    Sequence anim = self.NewAnim([&self] { self.SetInteractable(true); }, std::move(onComplete));
    self.SetInteractable(false);
    Image& veil = self.VeilImage();
    const bool comesBack = self.veilColor.has_value();
    if (!comesBack) self.veilColor = veil.color;
    veil.color = self.veilColor->WithAlpha(self.veilColor->a * TakeOverDusk().value_or(comesBack ? 1 : 0));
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
    if (self.State() == UITaskState::shaded || !WaitsAnother()) anim.Join(Tweens::Tint(&veil, veil.color.WithAlpha(0), scaleTweenDuration));
}

// ---- animation clips

void CommonPopup::OnAnimationCall(const std::string& operation) {
    if (operation == "OnAnimOpened") OnAnimOpened();
    else if (operation == "OnAnimClosed") OnAnimClosed();
}

void CommonPopup::PlayTrigger(const std::string& trigger, Listeners<>& end, Callback atEnd, Callback onComplete) {
    TakeOverAnim(std::move(onComplete));
    onAnimOpened.Remove(clipEnd); // the listener of the previous animation
    onAnimClosed.Remove(clipEnd);
    clipEnd = end.Add(this, [this, &end, atEnd = std::move(atEnd)] {
        // Safe, because Listeners destroys this function only after all listeners have been called.
        end.Remove(clipEnd);
        atEnd();
        AnimDone();
    });
    animator->keepsPace = true; // because the popup takes no taps until it has opened
    animator->SetEnabled(true);
    animator->SetTrigger(trigger);
}
void CommonPopup::AnimatorShowAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    self.SetInteractable(false);
    self.ShowRaw();
    self.PlayTrigger(self.animatorOpenTrigger, self.onAnimOpened, [&self] { self.SetInteractable(true); }, std::move(onComplete));
}
void CommonPopup::UncoverInDusk(float delay, float darkness) {
    auto& dusk = Templates::Create<CanvasGroup>("Dusk");
    dusk.alpha = darkness;
    Tweens::Fade(&dusk, 0, 0.3f).SetDelay(delay).OnComplete([&dusk] { dusk.object->Destroy(); });
}
void CommonPopup::AnimatorHideAnim(BasePopup& popup, Callback onComplete) {
    CommonPopup& self = Of(popup);
    self.SetInteractable(false);
    UncoverInDusk(0.4f);
    self.PlayTrigger(self.animatorCloseTrigger, self.onAnimClosed, [&self] { self.HideRaw(); }, std::move(onComplete));
}
