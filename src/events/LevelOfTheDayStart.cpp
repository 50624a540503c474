#include "events/LevelOfTheDayStart.h"
#include "commands/families/ProgressEvents.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "events/LevelOfTheDay.h"
#include "match3/board/GameCore.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/services/Flow.h"

const EventState& LevelOfTheDayStartMatch3Popup::PlayerState() const { return app->player().bundleEvents.Get(event.id); }

LevelOfTheDayStartMatch3Popup& LevelOfTheDayStartMatch3Popup::Init(App& newApp, const BundleEventMeta& meta, bool newRetryMode) {
    app = &newApp;
    event = meta;
    retryMode = newRetryMode;
    hadNoMove = retryMode && GameCore::IsMatch3() && GameCore::Instance().IsNoMovesDefeat();
    const LevelOfTheDayEventState& state = PlayerState().levelOfTheDay;
    fails = state.failsCounter;
    canPlay = state.stepState == StepState::stepActive && fails < LevelOfTheDayFinishLevelCommand::maxAttempts;
    for (size_t i = 0; i < slotBlockers.size(); ++i) slotBlockers[i]->SetActive(static_cast<int>(i) < fails);
    boosterPanel->Initialize(*app);
    boosterPanel->onBuy.Add(this, [this](const BoosterMeta& booster) { boosterPanel->Sell(booster, *this); });
    Initialized();
    return *this;
}

// If the phone is turned while the popup slides, the popup is immediately where it was going. Otherwise it would end at the place that it
// had on the previous screen.
void LevelOfTheDayStartMatch3Popup::ArrangeParts() {
    if (slide.IsActive()) slide.Complete();
    CommonPopup::ArrangeParts();
}
// On an upright phone the popup is lower; otherwise a third of the screen would be nothing but sea.
Vec2 LevelOfTheDayStartMatch3Popup::PlaceOfWindow() const {
    const float free = std::max(0.0f, GetRectTransform().Size().y - Screen::smallest.y);
    return CommonPopup::PlaceOfWindow() - Vec2{0, free / 4};
}

Vec2 LevelOfTheDayStartMatch3Popup::PlaceInSea() const {
    constexpr float ribbon = 60; // its height above the window
    return {root->AnchoredPosition().x, std::min(bottomPosY, -(GetRectTransform().Size().y + root->Size().y) / 2 - ribbon)};
}

void LevelOfTheDayStartMatch3Popup::InitBindings() {
    auto move = [this](Vec2 to, float veilAlpha, Ease ease, std::function<void()> atEnd, Callback onComplete) {
        Sequence anim = NewAnim(std::move(atEnd), std::move(onComplete));
        anim.Join(Tweens::AnchorMove(root.get(), to, scaleTweenDuration).SetEase(ease));
        anim.Join(Tweens::Fade(blackVeil->TargetImage(), veilAlpha, scaleTweenDuration));
        slide = anim;
    };
    initialState = [this](BasePopup&) { blackVeil->transform->SetLocalScale(0); };
    showAnim = [=, this, veil = blackVeil->TargetImage()->color.a](BasePopup&, Callback onComplete) {
        SetInteractable(false);
        const bool comesBack = blackVeil->transform->LocalScale().x > 0; // from a popup that has left the screen dark
        blackVeil->transform->SetLocalScale(1);
        blackVeil->TargetImage()->color.a = comesBack ? veil : 0;
        const Vec2 place = root->AnchoredPosition();
        root->SetAnchoredPosition(PlaceInSea());
        ShowRaw();
        move(place, veil, Ease::OutBack, [this] { SetInteractable(true); }, std::move(onComplete));
    };
    hideAnim = [=, this](BasePopup&, Callback onComplete) {
        SetInteractable(false);
        move(PlaceInSea(), 0, Ease::Linear, [this] { HideRaw(); }, std::move(onComplete));
    };
}

void LevelOfTheDayStartMatch3Popup::Show(Callback onComplete) {
    boosterPanel->UpdateSlots();
    CommonPopup::Show(std::move(onComplete));
    if (!retryMode || hadNoMove || fails < 1 || fails > static_cast<int>(slotBlockers.size())) return;
    // The lifebelt of the try that was just lost changes now. The lifebelts of earlier tries are already shown as lost.
    Transform* lost = slotBlockers[static_cast<size_t>(fails - 1)]->transform;
    lost->SetLocalScale(0);
    Tweens::Scale(lost, 1, 0.35f).SetEase(Ease::OutBack).SetDelay(0.25f);
}
void LevelOfTheDayStartMatch3Popup::BeforeFirstShow() {
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { CloseBtnClick(); });
    mainBtn->onClick.Add(this, [this] { MainBtnClick(); });
    LocalizedText::Of(*bannerTitleText).Initialize(canPlay ? TextId::lod_start_title : TextId::lod_fail_title);
    if (hadNoMove) LocalizedText::Of(*bannerDescrText).Initialize(TextId::popup_retry_noMove);
    for (SceneObject* part : {bannerDescrText->object, bottomInfoBlock.get(), boosterPanel->object}) part->SetActive(canPlay);
    bottomDescrText->object->SetActive(!canPlay);
    LocalizedText::Of(*mainButtonText)
        .Initialize(!canPlay    ? TextId::universal_okBtn
                    : retryMode ? TextId::popup_retry_button_ok
                                : TextId::universal_playBtn);
}

// Starting and retrying both wait until the popup has closed, so that no part of it is left beside the board.
void LevelOfTheDayStartMatch3Popup::MainBtnClick() {
    const bool isGone = !app->game->events.GetBundleEventMeta(event.id); // the event was cancelled while the popup was open
    if (!canPlay || isGone) return CloseBtnClick();
    const int levelNum = PlayerState().levelOfTheDay.GetActiveLevelNum(event);
    auto level = app->levels->GetLevelStructure(levelNum);
    if (!level) throw InvalidOperationError(fmt::format("There is no level {} for the level of the day", levelNum));
    HideAndClose([app = app, start = StartLevel(std::move(level), 0, Match3GameReason::LevelOfTheDayEvent, boosterPanel->GetSelected(), {},
                                                event.id)] { app->flow->PlayLevel(start); });
}
void LevelOfTheDayStartMatch3Popup::CloseBtnClick() {
    HideAndClose([app = app, leaves = retryMode] {
        if (leaves) app->flow->GoToTown(GameCore::Instance().Statistics);
    });
}
