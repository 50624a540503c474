#include "level/Match3Strips.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/SafeArea.h"

// Positions of a strip just above the screen, and well below it.
static float ScreenHeight(const RectTransform& strip) { return strip.Parent()->GetRectTransform().Size().y; }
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
    background->onClick.Add(this, Sounds::PlayClick);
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

// ---- level complete

void Match3_LevelsCompleteUI::Initialize(LevelHardnessType hardness, std::function<void()> onClosed) {
    whenClosed = std::move(onClosed);
    Sounds::PlayLevelWin();
    ShowHardness(*object, hardness);
    background->onClick.Add(this, Sounds::PlayClick);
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

void Match3TrickUsageHintUI::ShowTrickHint(TrickId id, Match3MainUI& newMainUi) {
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
    for (auto& title : titles) LocalizedText::Of(*title).Initialize(hint.title);
    for (auto& description : descriptions) LocalizedText::Of(*description).Initialize(hint.text);
    for (auto& image : images) image->sprite = ResourcesHelper::LoadSprite(hint.picture);
    mainUi = newMainUi;
    mainUi->onArranged.Add(this, [this] {
        if (mainUi) Arrange(0);
    });
    Arrange(0.3f);
}
// Places the hint. The goals are hidden if there isn't room for both. Above the board, the hint grows like the cards.
void Match3TrickUsageHintUI::Arrange(float seconds) {
    GetCanvas().DrawAsLargeAs(*mainUi->transform);
    above->object->SetActive(mainUi->IsTall());
    beside->object->SetActive(!mainUi->IsTall());
    if (mainUi->IsTall()) {
        const float room = Screen::Size().x / transform->LocalScale().x - 40, width = std::min(room, 1040.0f);
        above->SetSizeAlong(0, width);
        above->SetLocalScale(std::min(mainUi->GrowthAboveBoard(), room / width));
    } else {
        beside->SetSizeAlong(0, std::min(mainUi->RoomBesideBoard() - 20, 400.0f));
    }
    RectTransform& panel = Panel();
    Tweens::Kill(&panel);
    const Vec2 place = Place();
    panel.SetAnchoredPosition(place);
    mainUi->Shade(true, panel.WorldRect(), seconds);
    if (seconds == 0) return;
    panel.SetAnchoredPosition(Outside());
    Tweens::AnchorMove(&panel, place, seconds);
}
// The hint's place: near the edge of the screen, but not over a notch and, if there is room, not over the goals. It never covers a cell,
// because each one can be a target.
Vec2 Match3TrickUsageHintUI::Place() const {
    const Rect safe = SafeAreaProxy::SafeArea();
    const float scale = transform->LocalScale().x;
    if (mainUi->IsTall()) {
        const float height = above->Size().y * above->LocalScale().y, notch = (Screen::Size().y - safe.Top()) / scale;
        return {0, -height - std::min(6 + notch, mainUi->RoomAboveBoard() - height)};
    }
    const float width = beside->Size().x, beforeGoals = (mainUi->leftPanel->WorldRect().x - safe.x) / scale;
    const float room = beforeGoals > width + 20 ? beforeGoals : mainUi->RoomBesideBoard();
    return {safe.x / scale + std::min(28.0f, (room - width) / 2), 0};
}
Vec2 Match3TrickUsageHintUI::Outside() const { return above->object->IsActive() ? Vec2() : Vec2{-beside->Size().x, 0}; }
void Match3TrickUsageHintUI::HideHint() {
    mainUi = nullptr;
    Tweens::Kill(&Panel());
    Tweens::AnchorMove(&Panel(), Outside(), 0.3f).OnComplete([this] { CloseUI(); });
}
