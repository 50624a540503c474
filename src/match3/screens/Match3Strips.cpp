#include "match3/screens/Match3Strips.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/SafeArea.h"

// Where a strip is just above the screen, and well below it.
static float ScreenHeight(const RectTransform& strip) { return static_cast<const RectTransform*>(strip.Parent())->Size().y; }
static float Above(const RectTransform& strip) { return ScreenHeight(strip) / 2 + strip.Size().y; }
static float Below(const RectTransform& strip) { return -ScreenHeight(strip) * 0.65f - strip.Size().y; }

// ---- goals

void Match3_StripUI::Initialize(const GameCore& core, Match3MainUI& newMainUi) {
    mainUi = newMainUi;
    ShowHardness(*object, core.LevelStructure.HardnessType);
    tasksPanel->Initialize(core.LevelTasksProgress.Tasks);
}

void Match3_StripUI::TweenShow(std::function<void()> onClosed) {
    whenClosed = std::move(onClosed);
    Show();
    background->onClick.Add(this, [this] {
        if (isPaused && !isHurried) HideStrip();
        isHurried = true;
    });
    popup->SetAnchoredPosition({0, Above(*popup)});
    veil->color.a = 0;
    Tweens::Fade(veil.get(), 0.5f, durationShow);
    Tweens::AnchorMoveY(popup.get(), 0, durationShow).SetEase(Ease::OutQuad).OnComplete([this] { Pause(); });
}
void Match3_StripUI::Pause() {
    isPaused = true;
    Invoke(isHurried ? 0 : delayHide, [this] {
        if (isPaused) HideStrip();
    });
}
void Match3_StripUI::HideStrip() {
    isPaused = false;
    Sequence leave = Tweens::NewSequence(this);
    leave.Insert(delayHideStripe, Tweens::AnchorMoveY(popup.get(), Below(*popup), durationHide).SetEase(Ease::InQuad));
    leave.Insert(delayHideStripe, Tweens::Fade(veil.get(), 0, durationHide));
    leave.OnComplete([this] {
        background->object->SetActive(false);
        if (whenClosed) std::exchange(whenClosed, {})();
    });
    const float lastLands = taskFlyDuration + durationBetweenTasks * (static_cast<float>(tasksPanel->Count()) - 1);
    Invoke(std::max(delayHideStripe + durationHide, lastLands), [this] { Hide(); });
    const float half = taskFlyDuration / 2;
    for (size_t i = 0; i < tasksPanel->Count(); ++i) {
        TaskSlot& slot = tasksPanel->Slot(i);
        const Vec2 target = mainUi->GetTaskIconPosition(i);
        const float top = Screen::Size().y - 140, at = static_cast<float>(i) * durationBetweenTasks;
        Transform* icon = slot.transform;
        icon->SetParent(transform, true);
        Sequence fly = Tweens::NewSequence(icon);
        fly.Insert(at, Tweens::MoveX(icon, target.x, taskFlyDuration).SetEase(Ease::Linear));
        fly.Insert(at, Tweens::MoveY(icon, top, half).SetEase(Ease::OutSine));
        fly.Insert(at + half, Tweens::MoveY(icon, target.y, half).SetEase(Ease::InSine));
        fly.Insert(at, Tweens::Scale(icon, taskFlyScaleFactor, half).SetEase(Ease::OutSine));
        fly.Insert(at + half, Tweens::Scale(icon, 0.5f, half).SetEase(Ease::InSine));
        fly.Insert(at + taskFlyDuration * 0.8f,
                   Tweens::Fade(&slot.object->GetOrAdd<CanvasGroup>(), 0, taskFlyDuration * 0.2f).SetEase(Ease::InQuint));
    }
}

// ---- won

void Match3_LevelsCompleteUI::Initialize(LevelHardnessType hardness, std::function<void()> onClosed) {
    whenClosed = std::move(onClosed);
    Sounds::PlayLevelWin();
    ShowHardness(*object, hardness);
    background->onClick.Add(this, [this] { HideBanner(durationHide / 2); });
    popup->SetAnchoredPosition({0, Above(*popup)});
    veil->color.a = 0;
    Tweens::Fade(veil.get(), 0.5f, durationShow);
    Tweens::AnchorMoveY(popup.get(), 0, durationShow).SetEase(Ease::OutBack);
    Invoke(durationShow + delayHide, [this] { HideBanner(durationHide); });
}
void Match3_LevelsCompleteUI::HideBanner(float seconds) {
    if (std::exchange(isHiding, true)) return;
    Tweens::Kill(popup.get());
    Tweens::Kill(veil.get());
    Tweens::Fade(veil.get(), 0, seconds);
    Tweens::AnchorMoveY(popup.get(), Below(*popup), seconds).SetEase(Ease::InQuad).OnComplete([this] {
        auto closed = std::exchange(whenClosed, {});
        CloseUI();
        if (closed) closed();
    });
}

// ---- tricks

void Match3TrickUsageHintUI::ShowTrickHint(TrickId id, const Match3MainUI& newMainUi) {
    struct Hint {
        const TextId0 &title, &text;
        const char* picture;
    };
    static const Hint hints[] = {
        {TextId::match3_trick_usage_hint_hammer_title, TextId::match3_trick_usage_hint_hammer_text, "trick-hammer"},
        {TextId::match3_trick_usage_hint_pick_title, TextId::match3_trick_usage_hint_pick_text, "trick-pick"},
        {TextId::match3_trick_usage_hint_hand_title, TextId::match3_trick_usage_hint_hand_text, "trick-hand"}};
    const Hint& hint = hints[static_cast<int>(id)];
    ShowHardness(*object, GameCore::Instance().LevelStructure.HardnessType);
    LocalizedText::Of(*title).Initialize(hint.title);
    LocalizedText::Of(*description).Initialize(hint.text);
    image->sprite = ResourcesHelper::LoadSprite(hint.picture);
    mainUi = newMainUi;
    panel->SetAnchoredPosition(IsAbove() ? Vec2() : Vec2{-panel->Size().x, panel->AnchoredPosition().y});
    ComeIn(0.3f);
}
// The hint slides in beside or above the board, and never covers a cell: each one can be a target.
void Match3TrickUsageHintUI::ComeIn(float seconds) {
    shownOn = Screen::Size();
    GetCanvas().DrawAsLargeAs(*mainUi->transform);
    if (IsAbove()) return void(Tweens::AnchorMoveY(panel.get(), -panel->Size().y - 6, seconds));
    panel->SetSizeAlong(0, std::min(widest, mainUi->RoomBesideBoard() - 20));
    Tweens::AnchorMoveX(panel.get(), SafeAreaProxy::SafeArea().x / transform->LocalScale().x + Gap(), seconds);
}
// In the middle between the screen's edge and the board, but near the edge where the board is far.
float Match3TrickUsageHintUI::Gap() const { return std::min(28.0f, (mainUi->RoomBesideBoard() - panel->Size().x) / 2); }
float Match3TrickUsageHintUI::Covered() const {
    return IsAbove() ? Screen::Size().x : SafeAreaProxy::SafeArea().x + (Gap() + panel->Size().x) * transform->LocalScale().x;
}
void Match3TrickUsageHintUI::OnUpdate() {
    if (!mainUi || shownOn == Screen::Size()) return;
    if (IsAbove() == mainUi->IsTall()) return ComeIn(0);
    if (CanvasGroup::At(transform).alpha == 0) return;              // a lesson speaks in its place
    GameCore::Instance().TrickManager.CancelUseTrickMode();         // the hint has no place in the window's new shape
    if (mainUi) HideHint();
}
void Match3TrickUsageHintUI::HideHint() {
    mainUi = nullptr;
    Tween leave = IsAbove() ? Tweens::AnchorMoveY(panel.get(), 0, 0.3f) : Tweens::AnchorMoveX(panel.get(), -panel->Size().x, 0.3f);
    leave.OnComplete([this] { CloseUI(); });
}
