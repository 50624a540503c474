#include "ui/tooltips/BaseTooltip.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "foundation/Requirements.h"
#include "ui/tooltips/TooltipBehaviour.h"

void BaseTooltip::OnCreated() {
    BasePopup::OnCreated();
    object->Need<TooltipBehaviour>().onClick.Add(this, [this] { OnClick(); });
}

void CommonTooltip::InitBindings() {
    showAnim = ScaleAndFadeShowAnim;
    hideAnim = ScaleAndFadeHideAnim;
}
void CommonTooltip::StandAt(Vec3 place) {
    const Vec2 half = root->Size() * transform->ToWorld().a / 2;
    auto within = [](float at, float least, float screen) { return std::clamp(at, least, std::max(least, screen - least)); };
    root->SetPosition({within(place.x, half.x, Screen::Size().x), within(place.y, half.y, Screen::Size().y), place.z});
}
static CanvasGroup& RootGroup(const Ref<RectTransform>& root) {
    Requirements::RequireNotNull(root, "No root defined");
    return *Requirements::RequireNotNull(root->object->Get<CanvasGroup>(), "CanvasGroup is null");
}
void CommonTooltip::ScaleAndFadeShowAnim(BasePopup& popup, Callback onComplete) {
    auto& self = static_cast<CommonTooltip&>(popup);
    CanvasGroup& group = RootGroup(self.root);
    self.root->SetLocalScale(1);
    group.alpha = 0;
    self.NewAnim([] {}, std::move(onComplete)).Join(Tweens::Fade(&group, 1, tweenDuration));
    self.ShowRaw();
}
void CommonTooltip::ScaleAndFadeHideAnim(BasePopup& popup, Callback onComplete) {
    auto& self = static_cast<CommonTooltip&>(popup);
    self.NewAnim([] {}, std::move(onComplete)).Join(Tweens::Fade(&RootGroup(self.root), 0, tweenDuration));
}

// ---- text

TextTooltip& TextTooltip::Init(Vec3 position, std::string newText, bool isHideAndCloseAnim, bool isAnchorPos) {
    if (isHideAndCloseAnim) showAnim = FadeShowAndHide;
    text->SetText(std::move(newText));
    if (isAnchorPos) root->SetAnchoredPosition(position);
    else StandAt(position);
    Initialized();
    return *this;
}
void TextTooltip::FadeShowAndHide(BasePopup& popup, Callback onComplete) {
    ScaleAndFadeShowAnim(popup, std::move(onComplete));
    auto& self = static_cast<TextTooltip&>(popup);
    self.textGroup->alpha = 0;
    const Vec2 place = self.root->AnchoredPosition();
    self.root->SetAnchoredPosition(place - Vec2{0, flyHeight});
    Sequence fly = TweenKeeper::Sequence(*self.object);
    fly.Append(Tweens::Fade(self.textGroup.get(), 1, fadeInDuration));
    fly.Join(Tweens::AnchorMoveY(self.root.get(), place.y, fadeInDuration));
    fly.AppendInterval(showDuration);
    fly.Append(Tweens::Fade(self.textGroup.get(), 0, fadeOutDuration));
    fly.OnComplete([&self] { self.CloseRaw(); });
    self.flySequence = fly;
}
void TextTooltip::Hide(Callback onComplete) {
    CommonTooltip::Hide(std::move(onComplete));
    flySequence.Kill();
}
