#include "level/WinScreen.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Animator.h"
#include "level/LevelQuestions.h"
#include "level/VideoAds.h"
#include "player/rewards/WinRewards.h"
#include "player/state/Lists.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/sound/Sounds.h"

static constexpr float narrowPanel = 980, besideUpright = 60;

static Reward* CoinsOf(std::vector<Reward>& rewards) { return FindBy(rewards, &Reward::itemId, ItemId::coin); }

WinScreen& WinScreen::Init(App& newApp, const GameStatistics& statistics, std::vector<Reward> newRewards, Callbacks newCallbacks) {
    app = &newApp;
    rewards = std::move(newRewards);
    callbacks = std::move(newCallbacks);
    levelNum = statistics.Level().LevelId;
    isCampaign = statistics.start.reason == Match3GameReason::Common;
    coinsPane->Init(*app, false);
    tapToContinueTxt->object->SetActive(false);
    canDoubleCoins = CoinsOf(rewards) && VideoAds::CanWatchForReward(*app);
    if (canDoubleCoins) {
        advBtn->SetText(TextId::coin_title.GetText() + " x2");
        VideoAds::EnableOnceReady(*app, *advBtn);
    }
    winScreenItemTemplate->object->SetActive(false);
    roomDecorBtn->object->SetActive(Contains(rewards, ItemId::decorCoupon, &Reward::itemId));
    for (auto& reward : rewards) {
        SceneObject& copy = winScreenItemTemplate->object->Copy(winScreenItemTemplate->transform->Parent());
        copy.SetActive(true);
        auto& item = copy.Need<WinScreenItem>();
        item.itemId = reward.itemId;
        item.icon->sprite = ResourcesHelper::LoadSprite(item.itemId == ItemId::coin ? "coins" : ItemMetas::Get(item.itemId).iconPath);
        item.valueTxt->SetText(std::to_string(reward.amount));
        int won = 0; // sum of all cards, because several may show the same material
        for (auto& same : rewards) won += same.itemId == item.itemId ? same.amount : 0;
        item.need->Init(*app, item.itemId, won);
        if (item.itemId == ItemId::coin) coinsPane->DeferIncrease(reward.amount);
        items.push_back(item);
    }
    eventScores = {statistics.eventScores.begin(), statistics.eventScores.end()};
    app->Get<LiveEventsInfo>().AddHub(*app, *this, taskManager, *eventLeftButtonsPane, *eventRightButtonsPane, true);
    ForEachEvent([this](TownBtn& button) { button.SetWinScreenMode(eventScores); });
    panelWidth = std::max(narrowPanel, 268 * static_cast<float>(items.size()) + 104);
    size_t digits = 0;
    for (auto& [eventId, score] : eventScores) digits = std::max(digits, std::to_string(score).size());
    beside = eventScores.empty() ? 440 : 630 + 90 * static_cast<float>(digits); // room for the event buttons with their scores
    FitPanel();
    Initialized();
    Start(Appear());
    return *this;
}

// In an upright window, the events' buttons are below the panel instead of beside it, so that several need a higher canvas. In a
// nearly square window they stay beside the panel if it isn't smaller then. Where a row of many rewards is wider than the window, only the
// rewards become smaller, not everything else.
void WinScreen::FitPanel() {
    const size_t buttons = std::max(eventLeftButtonsPane->Buttons().size(), eventRightButtonsPane->Buttons().size());
    const Vec2 upright{narrowPanel + besideUpright, buttons < 2 ? 1770.0f : 2290.0f}, lying{panelWidth + beside, 1080};
    auto widthIn = [this](Vec2 room, float aside) {
        const float zoom = Screen::ZoomFor(room);
        return std::min(zoom * panelWidth, Screen::Size().x - zoom * aside);
    };
    const bool isUpright = !Screen::IsLandscape() && widthIn(upright, besideUpright) > widthIn(lying, beside);
    auto& canvas = object->Need<Canvas>();
    canvas.room = isUpright ? upright : lying;
    canvas.FitToScreen();
    // Below the panel, the buttons may use the whole height that is left.
    constexpr float belowPanel = 510, margin = 70;
    const float height = isUpright ? GetRectTransform().Size().y / 2 - belowPanel - margin : 760;
    for (auto [pane, x] : {std::pair(eventLeftButtonsPane.get(), 120.0f), {eventRightButtonsPane.get(), -120.0f}}) {
        auto& place = pane->GetRectTransform();
        const Vec2 at{x, isUpright ? -belowPanel - height / 2 : -60.0f};
        if (place.AnchoredPosition() == at) continue;
        place.SetAnchoredPosition(at);
        place.SetSizeAlong(1, height);
    }
    const float width = std::min(panelWidth, GetRectTransform().Size().x - (isUpright ? besideUpright : beside));
    Transform* row = winScreenItemTemplate->transform->Parent();
    if (panel->Size().x == width && row->LocalScale().x == width / panelWidth) return;
    panel->SetSizeAlong(0, width);
    row->SetLocalScale(width / panelWidth);
}

void WinScreen::ForEachEvent(const std::function<void(TownBtn&)>& action) {
    for (auto& pane : {eventLeftButtonsPane, eventRightButtonsPane}) pane->RunOnActiveButtons(action);
}
void WinScreen::ShowEventGains() {
    if (!std::exchange(hasShownGains, true)) ForEachEvent([this](TownBtn& button) { button.RunWinAnim(eventScores); });
}

Task<> WinScreen::Appear() {
    Templates::Create<Match3Background>().AppearOverField(m3FieldDisappearDuration);
    co_await Seconds(m3FieldDisappearDuration);
    callbacks.onMatch3Hidden();
    animator->SetTrigger("Appear");
    for (size_t i = 0; i < items.size(); ++i) {
        items[i]->transform->SetLocalScale(0);
        Tweens::Scale(items[i]->transform, 1, 0.25f).SetEase(Ease::OutBack).SetDelay(0.35f + 0.08f * static_cast<float>(i));
    }
    Invoke(eventButtonsAnimationDelay, [this] { ShowEventGains(); });
    Sounds::PlayReward();
    co_await Seconds(delayBeforeContinueAppear);
    (canDoubleCoins ? continueBtn : blackVeilBtn)->onClick.Add(this, [this] { OnContinueClicked(); });
    advBtn->onClick.Add(this, [this] { OnAdvCoinsDoubleClicked(); });
    SceneObject& wayOn = canDoubleCoins ? *bottomButtons->object : *tapToContinueTxt->object;
    wayOn.SetActive(true);
    wayOn.transform->SetLocalScale(0);
    Tweens::Scale(wayOn.transform, 1, uiAppearDuration).SetEase(Ease::OutBack);
}

void WinScreen::OnAdvCoinsDoubleClicked() {
    if (!app->Get<Ads>().IsRewardedVideoPreloaded()) return;
    bottomButtons->interactable = false;
    auto end = [self = Ref(this), app = app, coins = *CoinsOf(rewards)](bool isWatched) {
        if (isWatched) app->commands->ExecuteOrFail(TransferRewardsCommand({coins}, StatRewardType::levelWin));
        if (!self) return;
        if (isWatched) self->ShowDoubledCoins();
        else self->OnContinueClicked();
    };
    app->Get<Ads>().ShowRewardedVideo(AdRewardType::winScreenDoubleCoins, std::move(end));
}
void WinScreen::ShowDoubledCoins() {
    isFilmWatched = true;
    Sounds::PlayBuyCoins();
    Reward& coins = *CoinsOf(rewards);
    coinsPane->DeferIncrease(coins.amount);
    Label& shown = *items[static_cast<size_t>(&coins - rewards.data())]->valueTxt;
    Tweens::Int(&shown, coins.amount, 2 * coins.amount, 1, [&shown](int value) {
        shown.SetText(std::to_string(value));
    }).OnComplete([this] { OnContinueClicked(); });
    coins.amount *= 2;
}

void WinScreen::OnContinueClicked() {
    blackVeilBtn->onClick.Clear();
    if (canDoubleCoins) {
        bottomButtons->interactable = bottomButtons->blocksRaycasts = false;
        Tweens::Fade(bottomButtons.get(), 0, 0.2f);
    } else {
        Tweens::Fade(tapToContinueTxt.get(), 0, 0.2f);
    }
    float delay = 0;
    for (size_t i = items.size(); i-- > 0; delay += materialStartFlyDelayStep) {
        WinScreenItem& item = *items[i];
        if (item.itemId == ItemId::coin) {
            app->flyHub.coins.TriggerAnim(FlyGroup(rewards[i].amount, *item.transform, {.maxRotation = 45}));
        } else {
            const bool isCoupon = item.itemId == ItemId::decorCoupon;
            (isCoupon ? roomDecorBtn : bag)
                ->RunItemsAnim(FlyGroup(isCoupon ? (rewards[i].amount + 9) / 10 : 1, *item.transform,
                                        {.delay = delay, .spawnIconOverride = &item.icon->GetRectTransform()}));
        }
    }
    callbacks.onContinueClicked();
    animator->SetTrigger("Hide");
    Invoke(afterContinueDelayClose, [this] { OnContinueAnimationEnd(); });
    blackVeilBtn->onClick.Add(this, [this] { OnContinueAnimationEnd(); }); // a tap ends the flight of the rewards
}

static void LandNow(const Component& counter) {
    for (Tween& flight : TweenKeeper::GetFor(*counter.object).GetActiveTweens()) flight.Complete();
}
void WinScreen::OnContinueAnimationEnd() {
    // The animation of an event's button ends by storing the score that the next win begins with.
    ShowEventGains();
    ForEachEvent([](TownBtn& button) { Tweens::Kill(&button, true); });
    StopAll();
    blackVeilBtn->onClick.Clear();
    LandNow(*bag); // otherwise the flying icons would cover the next screen
    LandNow(*roomDecorBtn);
    LandNow(*coinsPane->flyGroupPaneAnimator);
    if (isFilmWatched) return Leave(); // no second ad for a player who has just watched one
    VideoAds::ShowBeforeGoingOn(*app, AdInterstitialType::winMatch3, [self = Ref(this)] {
        if (self) self->Leave();
    });
}
void WinScreen::Leave() {
    const NewItem* item = isCampaign ? WinRewards::NewItemOf(levelNum) : nullptr;
    if (!item || !TryToOpen([&] { taskManager.Enqueue(Templates::Create<NewBoosterPopup>().Init(item->itemId, callbacks.onClose)); }))
        callbacks.onClose();
}
