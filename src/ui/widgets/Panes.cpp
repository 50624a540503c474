#include "ui/widgets/Panes.h"
#include "commands/core/CommandContext.h"
#include "foundation/EvtType.h"
#include "foundation/time/ServerTime.h"
#include "foundation/time/TimeFormat.h"
#include "player/PlayerProxy.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Shop.h"
#include "ui/tooltips/FlexibleTooltip.h"

static void RaiseOnClick(Btn& button, const Component* owner, Listeners<>& onClick) {
    button.onClick.Add(owner, [&onClick] { onClick(); });
}

// ---- coins

void CoinsPane::Init(App& newApp, bool showPlusBtn) {
    app = &newApp;
    if (flyGroupPaneAnimator) {
        app->flyHub.coins.ConnectAnimator(flyGroupPaneAnimator.get());
        flyGroupPaneAnimator->SubscribeToSourceProperty(*numberTxt, app->player().items.GetReactive(ItemId::coin));
    } else {
        UpdateCoins();
    }
    rootClickable->SetInteractable(showPlusBtn);
    if (plusIcon) plusIcon->SetActive(showPlusBtn);
    RaiseOnClick(*rootClickable, this, onClick);
}
void CoinsPane::ShowPrice(Btn& buyBtn, int price) {
    buyBtn.isCostly = true;
    buyBtn.greyWhenDisabled = false;
    app->player().items.GetReactive(ItemId::coin).Subscribe(&buyBtn, [this, button = &buyBtn, price](int coins) {
        const bool isDear = coins < price && !app->Get<Shop>().HasBank();
        button->TargetImage()->grey = isDear;
        for (Label* label : button->object->GetAllInChildren<Label>()) label->SetLook(isDear ? "grey button" : "button");
    });
}
void CoinsPane::ShowShortage() {
    Tweens::Kill(transform, true);
    const float rest = transform->LocalScale().x;
    transform->SetLocalScale(rest * 1.08f); // shows a reaction in the same frame as the tap; the animation follows
    Tweens::NewSequence(transform)
        .Append(Tweens::Scale(transform, rest * 1.25f, 0.1f))
        .Append(Tweens::Scale(transform, rest, 0.25f).SetEase(Ease::OutBack));
    if (!app->Get<Shop>().HasBank()) ShowBubble(*hintPlace, TooltipArrowDirection::TopLeft, TextId::coin_earn, 4);
}
void CoinsPane::DeferIncrease(int coins) {
    if (flyGroupPaneAnimator) flyGroupPaneAnimator->DeferIncrease(coins);
}
void CoinsPane::UpdateCoins() { numberTxt->SetText(std::to_string(app->player().items.GetCoins())); }
void CoinsPane::OnEnabled() {
    UIEventComponent::OnEnabled();
    if (app && !flyGroupPaneAnimator) UpdateCoins(); // an animator sets the text itself, without the coins that are still flying
}
void CoinsPane::OnUiEvent(const UIEvent& event) {
    auto* changed = event.As<ItemAmountChangedEvent>();
    if (app && changed && changed->itemIdStr == "coin" && !flyGroupPaneAnimator) UpdateCoins();
}

// ---- lives

void LivesPane::Init(App& newApp) {
    app = &newApp;
    RaiseOnClick(*rootClickable, this, onClick);
    const Player& player = app->player();
    livesIcon->sprite = ResourcesHelper::LoadSprite(TextureIdFn::GetLivesSprite(player.ActiveTownId(), player.woodenLives.active));
    InvokeRepeating(0, 1, [this] { UpdateLives(); });
    UpdateLives();
}
void LivesPane::UpdateLives() {
    const auto lives = app->playerProxy.GetActiveTownLivesContext();
    const bool isUnlimited = lives.IsUnlimitedLives();
    unlimitedIcon->SetActive(isUnlimited);
    count->object->SetActive(!isUnlimited);
    if (isUnlimited) return text->SetText(TimeFormatUtils::SecondsDurationToFormatHourMinSecOrMinSec(lives.GetSecondsOfRemainUnlimited()));
    const int left = lives.GetCurrentLivesNoInf();
    count->SetText(std::to_string(left));
    if (left < Constants::MaxLives) text->SetText(TimeFormatUtils::SecondsDurationToFormatMinSec(lives.GetSecondsLeftToNextLife()));
    else LocalizedText::Of(*text).Initialize(TextId::live_panel_full);
}
CommonPopup& LivesPane::InitTemplateOnClick() {
    const auto lives = app->playerProxy.GetActiveTownLivesContext();
    auto& popups = app->Get<LivesPopups>();
    CommonPopup* popup = lives.IsMaxLivesOrUnlimited() ? popups.CreateMaxLives(*app)
                         : lives.IsZeroLives()         ? popups.CreateNoLives(*app)
                                                       : popups.CreateCommonLives(*app);
    if (!popup) throw InvalidOperationError("No feature has registered LivesPopups");
    return *popup;
}

// ---- coupons

void DecorCouponPane::Init(App& app) {
    RaiseOnClick(*rootClickable, this, onClick);
    UpdateCoupons(app.player().items.GetAmount(ItemId::decorCoupon));
    InvokeRepeating(0, 1, [this, &app] { // the event that doubles the coupons may begin or end
        doubleCoupon->SetActive(app.game->events.GetFirstActive(EvtType::happyTimes, app.player(), ServerTime::GetUtcNow()));
    });
}
void DecorCouponPane::UpdateCoupons(int amount) { text->SetText(std::to_string(amount)); }
void DecorCouponPane::OnUiEvent(const UIEvent& event) {
    if (auto* changed = event.As<ItemAmountChangedEvent>(); changed && changed->itemIdStr == "decorCoupon") UpdateCoupons(changed->amount);
}

// ---- a room's progress and time

void DecorProgressBar::OnCreated() { RaiseOnClick(*giftBoxBtn, this, onGiftBox); }
void DecorProgressBar::UpdateProgress(int value, int min, int max, bool animate) {
    text->SetText(fmt::format("{}/{}", value, max));
    const float fill = max == min ? 1 : static_cast<float>(value - min) / static_cast<float>(max - min);
    Tweens::Kill(this);
    if (!animate) return slider->SetValue(fill);
    Tweens::Float(
        this, [this] { return slider->value; }, [this](float part) { slider->SetValue(part); }, fill, progressFillDuration)
        .SetEase(Ease::OutCubic);
}

void TimerPane::InitForRoomDecor(App& app, int roomDecorId) {
    endTimeProvider = [&app, roomDecorId] { return app.player().roomDecors.GetByIdOrFail(roomDecorId).GetEndTime(); };
    static_cast<void>(endTimeProvider()); // throws here if there is no such room
    ticking = InvokeRepeating(0, 1, [this] { UpdateTimer(); });
    NLS::onLocaleChanged.Add(this, [this] {
        if (ticking) UpdateTimer();
    });
}
void TimerPane::UpdateTimer() {
    const DateTime now = ServerTime::GetUtcNow(), end = endTimeProvider();
    text->SetText(TimeFormatUtils::GetTimerTextShort(now, end, [] { return std::string(); }));
    if (now < end) return;
    if (ticking) std::exchange(ticking, std::nullopt)->Stop();
    onEnd();
}

void ShowTimeLeft(Label& text, DateTime end) {
    text.SetText(TimeFormatUtils::GetTimerTextShort(ServerTime::GetUtcNow(), end, [] { return std::string(); }));
    text.transform->Parent()->object->SetActive(!text.Text().empty());
}
