#include "shop/LivesPopups.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Purchases.h"
#include "foundation/time/TimeFormat.h"
#include "player/state/Constants.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Shop.h"
#include "ui/widgets/ExtraPanel.h"

// ---- the common part

PlayerLives::TimeContext LivesPopup::Lives() const { return app->playerProxy.GetActiveTownLivesContext(); }

void LivesPopup::Fill(App& newApp, ExtraPanelProvider* extraPanelProvider) {
    app = &newApp;
    if (extraPanelProvider)
        if (ExtraPanel* panel = extraPanelProvider->CreateExtraPanel(*extraRightPanelContainer)) panel->SetPopup(*this);
    infoBtn->object->SetActive(app->Get<WoodenLivesModule>().IsVisible());
    infoBtn->onClick.Add(this, [this] {
        if (CommonPopup* info = app->Get<WoodenLivesModule>().CreateInfoScreen(*app)) GoIn(*info);
    });
    for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
}
void LivesPopup::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    UpdateValues();
    InvokeRepeating(1, 1, [this] { Refresh(); });
}
void LivesPopup::Refresh() { // does nothing while another popup is open over it
    if (State() == UITaskState::running && !UpdateValues()) HideAndClose();
}

// Returns the picture of the hearts: `look` itself, such as "lives-some", or "lives-some-wooden" if the town's hearts are wooden.
std::string LivesPopup::HeartLook(const std::string& look) const {
    const bool isWooden =
        TextureIdFn::GetLivesSprite(app->player().ActiveTownId(), app->Get<WoodenLivesModule>().IsActive()) == "woodenHeart";
    return isWooden ? look + "-wooden" : look;
}
void LivesPopup::SetHeader(Label& label, const TextId0& common, const TextId1& wooden) const {
    auto& text = LocalizedText::Of(label);
    if (!app->Get<WoodenLivesModule>().IsActive()) return text.Initialize(common);
    text.Initialize(UILocalizedTextData::WithReplaceTextId(wooden.Key(), "{1}", TextIdFn::LivesName(app->player().ActiveTownId()).Key()));
}

// ---- some lives are left

CommonLivesPopup& CommonLivesPopup::Init(App& newApp, ExtraPanelProvider* extraPanelProvider) {
    Fill(newApp, extraPanelProvider);
    heartIcon->sprite = ResourcesHelper::LoadSprite(HeartLook("lives-some"));
    SetHeader(*headerTxt, TextId::popup_no_lives_text, TextId::WoodenLivesPane_commonLives);
    okBtn->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}
bool CommonLivesPopup::UpdateValues() {
    const auto lives = Lives();
    if (lives.IsMaxLivesOrUnlimited()) return false;
    timerTxt->SetText(TimeFormatUtils::WithClock(TimeFormatUtils::SecondsDurationToFormatMinSec(lives.GetSecondsLeftToNextLife())));
    livesCountTxt->SetText(std::to_string(lives.GetCurrentLivesNoInf()));
    return true;
}

// ---- the player has all lives

MaxLivesPopup& MaxLivesPopup::Init(App& newApp, ExtraPanelProvider* extraPanelProvider) {
    Fill(newApp, extraPanelProvider);
    SetHeader(*headerTxt, TextId::max_lives_popup_text, TextId::WoodenLivesPane_maxLives);
    SetHeader(*infinityHeaderTxt, TextId::infinite_lives_text, TextId::WoodenLivesPane_infiniteLives);
    okBtn->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}
void MaxLivesPopup::BeforeFirstShow() {
    isUnlimited = Lives().IsUnlimitedLives();
    heartIcon->sprite = ResourcesHelper::LoadSprite(HeartLook(isUnlimited ? "lives-endless" : "lives-full"));
    headerTxt->object->SetActive(!isUnlimited);
    infinityHeaderTxt->object->SetActive(isUnlimited);
    timerTxt->object->SetActive(isUnlimited);
    LivesPopup::BeforeFirstShow();
}
bool MaxLivesPopup::UpdateValues() {
    const auto lives = Lives();
    if (!isUnlimited) return true;
    if (!lives.IsUnlimitedLives()) return false;
    timerTxt->SetText(
        TimeFormatUtils::WithClock(TimeFormatUtils::SecondsDurationToFormatHourMinSecOrMinSec(lives.GetSecondsOfRemainUnlimited())));
    return true;
}

// ---- no life is left

NoLivesPopup& NoLivesPopup::Init(App& newApp, ExtraPanelProvider* extraPanelProvider) {
    Fill(newApp, extraPanelProvider);
    heartIcon->sprite = ResourcesHelper::LoadSprite(HeartLook("lives-none"));
    SetHeader(*headerTxt, TextId::popup_no_lives_title, TextId::WoodenLivesPane_noLives);
    coinsPane->Init(*app, false);
    const ShopOfferMeta* offer = app->model->shopOffers.GetMetaById(offerId);
    replenishBtn->object->SetActive(offer);
    if (offer) {
        priceTxt->SetText(std::to_string(offer->price.Count));
        coinsPane->ShowPrice(*replenishBtn, offer->price.Count);
    }
    replenishBtn->onClick.Add(this, [this] { BuyLives(); });
    Initialized();
    return *this;
}
bool NoLivesPopup::UpdateValues() {
    const auto lives = Lives();
    if (!lives.IsZeroLives()) return false;
    timeToNextTxt->SetText(
        TextId::popup_no_lives_zero_lives_txt.GetText(TimeFormatUtils::SecondsDurationToFormatMinSec(lives.GetSecondsLeftToNextLife())));
    return true;
}
void NoLivesPopup::BuyLives() {
    if (IsFinishingOrFinished()) return;
    if (app->commands->CheckAndExecute(BuyShopOfferCommand{offerId, "NoLives"})) return HideAndClose();
    coinsPane->ShowShortage();
    if (CommonPopup* bank = app->Get<Shop>().MaybeOpenBank(*app, this)) GoIn(*bank);
}
