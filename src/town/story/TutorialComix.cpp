#include "town/story/TutorialComix.h"
#include "engine/draw/Screen.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/widgets/WhenUpright.h"

TutorialComix& TutorialComix::Init(const TextId0& textId, const Anim& newShowAnim, bool newCloseOnClick, std::optional<ComixVeil> veil,
                                   std::optional<ComixSpeaker> speaker) {
    closeOnClick = newCloseOnClick;
    showAnim = newShowAnim ? newShowAnim : AnimateCharThenText;
    hideAnim = Leave;
    if (rootClickable) rootClickable->onClick.Add(this, [this] { OnTap(-1); });
    for (size_t i = 0; i < innerClickables.size(); ++i) innerClickables[i]->onClick.Add(this, [this, i] { OnTap(static_cast<int>(i)); });
    if (blackVeil) {
        blackVeil->object->SetActive(veil.has_value());
        if (veil == ComixVeil::Transparent) blackVeil->color = Color{0, 0, 0, 0};
    }
    comixPane->Init(textId);
    if (speakerImage && speaker)
        speakerImage->sprite = ResourcesHelper::LoadSprite(speaker == ComixSpeaker::VillageGirl ? villageGirl : emily);
    if (speakerName && speaker)
        LocalizedText::Of(*speakerName)
            .Initialize(speaker == ComixSpeaker::VillageGirl ? TextId::speaker_villageGirl : TextId::speaker_emily);
    WhenUpright::Arrange(*object); // now, because callers measure the comic before it starts
    HideRaw();
    Initialized();
    return *this;
}

void TutorialComix::OnTap(int element) {
    onClickElement(element);
    onClick();
    if (closeOnClick) HideAndClose();
}

// The veil that the last speaker has left. It fades, unless the next speaker takes it over: otherwise the bright town would flash up
// between them.
static Ref<CanvasGroup> leftVeil;
static constexpr float veilTime = 0.25f; // seconds

void TutorialComix::TakeVeil() {
    if (!HasVeil()) return;
    blackVeil->color.a = leftVeil ? std::exchange(leftVeil->alpha, 0) : 0;
    if (leftVeil) leftVeil->object->Destroy();
    Tweens::Fade(blackVeil.get(), 1, veilTime);
}
void TutorialComix::LeaveVeil() {
    if (!HasVeil()) return;
    leftVeil = Templates::Create<CanvasGroup>("SpeechVeil");
    leftVeil->alpha = blackVeil->color.a;
    Tweens::Fade(leftVeil.get(), 0, veilTime).OnComplete([veil = leftVeil] { veil->object->Destroy(); });
}

void TutorialComix::AnimateCharThenText(BasePopup& popup, Callback onComplete) {
    auto& self = static_cast<TutorialComix&>(popup);
    self.ShowRaw();
    self.TakeVeil();
    self.comixPane->AnimateCharThenText(std::move(onComplete));
}
void TutorialComix::AnimateText(BasePopup& popup, Callback onComplete) {
    popup.ShowRaw();
    static_cast<TutorialComix&>(popup).comixPane->AnimateText(std::move(onComplete));
}

// Hides the text first, then the speaker.
void TutorialComix::Leave(BasePopup& popup, Callback onComplete) {
    auto& self = static_cast<TutorialComix&>(popup);
    auto atEnd = [&self] {
        self.HideRaw();
        self.LeaveVeil();
    };
    Sequence anim = self.NewAnim(atEnd, std::move(onComplete));
    for (auto& part : {self.comixPane->textPane, self.comixPane->charIcon}) Tweens::Kill(part->transform); // it may still be appearing
    anim.Append(Tweens::Scale(self.comixPane->textPane->transform, 0, 0.12f));
    anim.Append(Tweens::Scale(self.comixPane->charIcon->transform, 0, 0.16f).SetEase(Ease::InBack));
}

float TutorialComix::Covers(const Rect& place) const {
    auto area = [&](const SceneObject& part) {
        const Rect shared = part.GetRectTransform().WorldRect().Intersection(place);
        return shared.IsEmpty() ? 0 : shared.width * shared.height;
    };
    return area(*comixPane->charIcon) + area(*comixPane->textPane);
}
void TutorialComix::StandAtRight() {
    auto& pane = comixPane->GetRectTransform();
    pane.SetAnchors({1, 0}, {1, 0});
    pane.SetPivot({1, 0});
    pane.SetAnchoredPosition({-pane.AnchoredPosition().x, pane.AnchoredPosition().y});
    comixPane->charIcon->Need<Image>().mirrored = true;
}
void TutorialComix::AvoidCovering(std::function<Rect()> partOfScreen) {
    freePlace = std::move(partOfScreen);
    placedOn = {};
    OnLateUpdate();
}
void TutorialComix::OnLateUpdate() {
    if (!freePlace || placedOn == Screen::Size()) return;
    placedOn = Screen::Size();
    const Rect place = freePlace();
    auto& pane = comixPane->GetRectTransform();
    auto stand = [&](float edge) { // 0: at the lower edge; 1: at the upper edge, below a phone's notch
        const Vec2 anchor{0.5f, edge * Screen::SafeArea().Top() / Screen::Size().y};
        pane.SetAnchors(anchor, anchor);
        pane.SetPivot({0.5f, edge});
        pane.SetAnchoredPosition({pane.AnchoredPosition().x, std::abs(pane.AnchoredPosition().y) * (edge > 0 ? -1 : 1)});
        return Covers(place);
    };
    if (const float below = stand(0); below > 0 && stand(1) > below) stand(0);
}
