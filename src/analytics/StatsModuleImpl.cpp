#include "analytics/StatsModuleImpl.h"
#include "analytics/JsGoogleAnalytics.h"
#include "commands/families/Purchases.h"
#include "engine/Machine.h"
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "match3/board/GameCore.h"
#include "player/gamedata/DuvadeOffer.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/Consent.h"
#include "ui/screens/UiBase.h"

void StatsModuleImpl::SetApp(App& newApp) {
    app = &newApp;
    reporter = std::make_unique<Reporter>(newApp);
    sdks = std::make_shared<SdkManager>(newApp);
    app->Register<OutsideServices>(sdks);
    app->Register<AdmReports>(*this);
}
void StatsModuleImpl::TrackEvent(const char* eventType, const EventParams& eventParams) {
    if (reporter) reporter->TrackEvent(eventType, eventParams.data, StatEventPriority::common);
}

// ---- the program

// Reports the start of the game, with details of the machine. Waits until the player has given consent. If there is no server for
// reports, this does nothing.
void StatsModuleImpl::OnAppActivityLaunch() {
    if (reporter && Reporter::HasAddress()) reporter->Start(ReportLaunch());
}
Task<> StatsModuleImpl::ReportLaunch() {
    if (!HasConsent(*app)) co_await Until([this] { return HasConsent(*app); });
    Machine::Ask([this, game = std::weak_ptr(sdks)](const Machine& machine) {
        if (!game.expired()) TrackEvent("appActivity", Params().Set("actionType", "launch").FillSysInfo(machine));
    });
}
void StatsModuleImpl::OnAppActivity(const std::string& actionType, bool hasFocus, bool pauseStatus) {
    const UiBase* screen = UiManager::GetLastOpenedUI();
    TrackEvent("appActivity", Params()
                                  .Set("actionType", actionType)
                                  .Set("hasFocus", hasFocus)
                                  .Set("pauseStatus", pauseStatus)
                                  .Set("cause", screen ? JsonValue(screen->object->name) : JsonValue())
                                  .FillContextAndGameParams());
}
void StatsModuleImpl::OnPrevSession(const std::string& userId, const std::string& anonymousUserId) {
    TrackEvent("prevSession", Params().Set("userId", userId).Set("anonymousUserId", anonymousUserId));
}

EventParams StatsModuleImpl::InstallReferrer(const std::string& referrer) const { return Params().Set("referrer", referrer); }
void StatsModuleImpl::OnInstallReferrerFb(const std::string& referrer) { TrackEvent("installReferrer", InstallReferrer(referrer)); }
void StatsModuleImpl::OnInstallReferrerVk(const std::string& referrer, const std::string& hash) {
    EventParams params = InstallReferrer(referrer);
    if (!hash.empty()) params.Set("hash", hash);
    TrackEvent("installReferrer", params);
}
void StatsModuleImpl::OnInstallReferrerOk(const std::string& refPlace, const std::string& referrer, const std::string& customArgs) {
    EventParams params = Params();
    if (!refPlace.empty() || !referrer.empty()) params.Set("referrer", "refplace=" + refPlace + ",referer=" + referrer);
    if (!customArgs.empty()) params.Set("customArgs", customArgs);
    TrackEvent("installReferrer", params);
}
void StatsModuleImpl::OnInstallReferrerMm(const std::string& refererType, const std::string& refererId) {
    TrackEvent("installReferrer", InstallReferrer("type=" + refererType + (refererId.empty() ? "" : ",id=" + refererId)));
}

// ---- levels

void StatsModuleImpl::OnPreLevelStart(const StartLevel& startLevel) { TrackEvent("preLevelStart", Params().FillLevelParams(startLevel)); }
void StatsModuleImpl::OnLevelStart() {
    JsonValue boosters = JsonValue::Array();
    for (const BoosterId booster : GameCore::Instance().Started().boosters.Boosters) boosters.Items().emplace_back(EnumName(booster));
    TrackEvent("levelStart", Params()
                                 .Set("liveType", app && app->game->Lives().IsUnlimitedLives() ? "inf" : "reg")
                                 .Set("boosters", std::move(boosters))
                                 .FillTownParams()
                                 .FillLevelAndGameParams()
                                 .FillActiveLiveOpsParams());
}
void StatsModuleImpl::OnLevelWin() {
    if (app && app->platform.isQv && GameCore::Instance().Started().sagaLoop == 0)
        JsGoogleAnalytics::TrackLevelUp(*app, GameCore::Instance().LevelStructure.LevelId);
    TrackEvent("levelWin", Params()
                               .Set("turnsLeft", GameCore::Instance().TurnsManager.turns)
                               .FillHelp()
                               .FillTownParams()
                               .FillLevelAndGameParams()
                               .FillActiveLiveOpsParams());
}
void StatsModuleImpl::OnLevelLoss() {
    TrackEvent("levelLoss", Params().FillObjectivesLeft().FillHelp().FillTownParams().FillLevelAndGameParams().FillActiveLiveOpsParams());
}
void StatsModuleImpl::OnInventory() { TrackEvent("inventory", Params().FillContextAndGameParams().FillInventory()); }
void StatsModuleImpl::OnItemSpend(const std::string& itemType, int amount) {
    TrackEvent("itemSpend", Params()
                                .Set("itemType", itemType)
                                .Set("amount", amount)
                                .FillObjectivesLeft()
                                .Set("turnsLeft", GameCore::IsMatch3() ? GameCore::Instance().TurnsManager.turns : 0)
                                .FillInventory()
                                .FillGameIdParam());
}
void StatsModuleImpl::OnPredefeatConfirmShow() { OnUiAction("dontgiveup", "PreDefeatUI"); }
void StatsModuleImpl::OnTutorEvent(int tutorialId, int stepId, const std::string& action) {
    TrackEvent("tutorialStep", Params().Set("tutorialId", tutorialId).Set("stepId", stepId).Set("action", action));
}
void StatsModuleImpl::OnLevelOfTheDayAttempt(bool success, int attemptNum, int seTier) {
    TrackEvent("levelOfTheDay",
               Params().Set("success", success).Set("seTier", seTier).Set("attemptNum", attemptNum).FillLevelAndGameParams());
}

// ---- rewards and purchases

void StatsModuleImpl::OnReward(const Items& items, StatRewardType rewardType, std::optional<int> rewardTier) {
    TrackEvent("reward", Params()
                             .Set("rewardType", EnumName(rewardType))
                             .Set("items", items)
                             .SetIfKnown("rewardTier", rewardTier)
                             .FillContextAndGameParams()
                             .FillInventory());
}
void StatsModuleImpl::OnVirtualCurrencyPurchase(const std::string& productId, const Items& purchase, const Items& payment,
                                                const std::string& uiContext) {
    EventParams params =
        Params().Set("productId", productId).Set("purchase", purchase).Set("payment", payment).FillContextAndGameParams().FillInventory();
    if (!uiContext.empty()) params.Set("uiContext", uiContext);
    TrackEvent("virtualCurrencyPurchase", params);
}

static EventParams& FillPayment(EventParams& params, const SimpleProduct& sp) {
    params.Set("platformReceiptId", sp.orderId.value_or("") + "|" + sp.receiptId.value_or(""));
    if (sp.localizedPrice) params.Set("price", sp.localizedPrice->ToDouble());
    if (sp.priceRaw && sp.priceRaw->find_first_not_of(' ') != std::string::npos) params.Set("rawPrice", *sp.priceRaw);
    else if (sp.localizedPrice) params.Set("rawPrice", sp.localizedPrice->ToString());
    return params.SetIfKnown("currency", sp.isoCurrencyCode);
}
EventParams StatsModuleImpl::Purchase(const InAppPurchaseReport& report) const {
    EventParams params =
        Params().Set("productId", report.product.inAppProductId).Set("offer", report.isOffer).Set("levelNum", report.levelNum);
    if (report.items) {
        Items items;
        for (const Reward& reward : *report.items) items[EnumName(reward.GetItemId())] += reward.StatisticsValue();
        params.Set("items", items);
    }
    FillPayment(params, report.product);
    if (report.offer) {
        JsonValue offer = JsonValue::Object();
        offer["offerId"] = report.offer->offerId;
        offer["bundleId"] = report.offer->bundleId;
        params.Set("duvadeOffer", std::move(offer));
    }
    if (!report.offerSegment.empty()) params.Set("offerSegment", report.offerSegment);
    return params.SetIfKnown("cause", report.product.cause);
}
void StatsModuleImpl::OnInAppPurchase(const InAppPurchaseReport& report) {
    TrackEvent("inAppPurchase", Purchase(report));
    if (app) JsGoogleAnalytics::TrackPurchase(*app, report.product);
}
void StatsModuleImpl::OnInAppPurchasePayment(const InAppPurchaseReport& report) {
    TrackEvent("inAppPurchasePayment", Purchase(report));
    if (app) JsGoogleAnalytics::TrackPurchase(*app, report.product);
}
void StatsModuleImpl::OnInAppPurchaseItems(const InAppPurchaseReport& report) {
    TrackEvent("inAppPurchaseItems", Purchase(report).FillInventory());
}
void StatsModuleImpl::OnInAppPurchaseConfirmed(const SimpleProduct& sp) {
    EventParams params = Params().Set("productId", sp.inAppProductId);
    TrackEvent("inAppPurchaseConfirmed", FillPayment(params, sp));
}
void StatsModuleImpl::OnBankShow(const std::string& cause) { OnUiAction("bankShow", cause); }
void StatsModuleImpl::OnBankMoreShow(const std::string& cause) { OnUiAction("bankMoreShow", cause); }
void StatsModuleImpl::OnBankPurchaseClick(const std::string& cause, const std::string& purchaseType) {
    OnUiAction("bankPurchaseClick", cause, JsonValue::Object({{"purchaseType", purchaseType}}));
}

// ---- town, rooms, live events

void StatsModuleImpl::OnRestoreBuilding(const PlayerBuilding& building) {
    TrackEvent("restoreBuilding", Params()
                                      .Set("buildingId", building.id)
                                      .Set("stage", building.restoreStep)
                                      .Set("state", static_cast<int>(building.state))
                                      .FillTownParams());
}
void StatsModuleImpl::OnChangeActiveTown(int townId) { TrackEvent("changeActiveTown", Params().Set("townId", townId)); }
void StatsModuleImpl::OnDecorRoomActivation(int roomId) { TrackEvent("decorRoomActivation", Params().Set("roomId", roomId)); }
void StatsModuleImpl::OnDecorRoomDeactivation(int roomId, RoomDecorState state) {
    if (state == RoomDecorState::active) return Log::create("StatsModule").error("Invalid room state: " + EnumName(state));
    TrackEvent("decorRoomDeactivation",
               Params().Set("roomId", roomId).Set("result", state == RoomDecorState::endedTimeout ? "timeout" : "complete"));
}
void StatsModuleImpl::OnDecorItem(int roomId, const std::string& decorStepName, int variant, int cost, int couponBalanceAfter) {
    TrackEvent("decorItem", Params()
                                .Set("roomId", roomId)
                                .Set("decorStep", decorStepName)
                                .Set("variant", variant)
                                .Set("price", cost)
                                .Set("accountBalance", couponBalanceAfter));
}
void StatsModuleImpl::OnSpecialEvent(const std::string& action, int eventId, const std::string& eventName) {
    TrackEvent("specialEvent", Params().Set("specialEventId", eventId).Set("specialEventName", eventName).Set("action", action));
}
void StatsModuleImpl::OnActivateGemFeverRewardEvent(int level, int step, const std::string& liveOpsId, const std::string& productId) {
    // The misspelt "leveOpsId" is kept, because it has been sent like that from the start.
    TrackEvent("activateGemFever", Params().Set("level", level).Set("step", step).Set("leveOpsId", liveOpsId).Set("productId", productId));
}
void StatsModuleImpl::OnActivateGemRiverRewardEvent(int level, int step, const std::string& liveOpsId, const std::string& productId) {
    TrackEvent("activateGemRiver", Params().Set("level", level).Set("step", step).Set("liveOpsId", liveOpsId).Set("productId", productId));
}
void StatsModuleImpl::OnBoatRaceReady(int liveOpsId) { TrackEvent("boatRaceReady", Params().Set("liveOpsId", std::to_string(liveOpsId))); }
void StatsModuleImpl::OnBoatRaceActive(int liveOpsId, const std::string& startContext, int tryCount) {
    TrackEvent("boatRaceActive",
               Params().Set("startContext", startContext).Set("liveOpsId", std::to_string(liveOpsId)).Set("sessionsCount", tryCount));
}
void StatsModuleImpl::OnBoatRaceComplete(int liveOpsId, bool win, std::optional<int> winPlace, int tryCount) {
    TrackEvent("boatRaceComplete", Params()
                                       .Set("win", win)
                                       .Set("liveOpsId", std::to_string(liveOpsId))
                                       .Set("sessionsCount", tryCount)
                                       .SetIfKnown("winPlace", winPlace));
}
void StatsModuleImpl::OnHourCompetitionReady(int liveOpsId, HourCompetitionType hcType) {
    TrackEvent("hourCompetReady", Params().Set("liveOpsId", std::to_string(liveOpsId)).Set("hcType", EnumName(hcType)));
}
void StatsModuleImpl::OnHourCompetitionActivate(const std::string& startContext, int liveOpsId, HourCompetitionType hcType) {
    TrackEvent("hourCompetActive",
               Params().Set("startContext", startContext).Set("liveOpsId", std::to_string(liveOpsId)).Set("hcType", EnumName(hcType)));
}
void StatsModuleImpl::OnHourCompetitionComplete(bool win, int score, int liveOpsId, HourCompetitionType hcType) {
    TrackEvent("hourCompetComplete",
               Params().Set("win", win).Set("score", score).Set("liveOpsId", std::to_string(liveOpsId)).Set("hcType", EnumName(hcType)));
}
void StatsModuleImpl::OnWoodenLivesStatus(int woodenLivesCount, std::optional<int64_t> infinityLivesEnd) {
    if (woodenLivesCount == lastWoodenLivesCount && infinityLivesEnd == lastInfinityLivesEnd) return; // only changes are reported
    lastWoodenLivesCount = woodenLivesCount;
    lastInfinityLivesEnd = infinityLivesEnd;
    TrackEvent("woodenLivesStatus", Params().Set("woodenLives", woodenLivesCount).SetIfKnown("infLivesEnd", infinityLivesEnd));
}
void StatsModuleImpl::OnWoodenLivesPopupShown() { TrackEvent("woodenLivesPopupShown"); }
void StatsModuleImpl::OnWheelOfFortuneShow() { OnUiAction("wheelOfFortuneShow", ""); }
void StatsModuleImpl::OnWheelOfFortuneSpin() { OnUiAction("wheelOfFortuneSpin", ""); }
void StatsModuleImpl::OnSegmentOfferPopupShow(int eventId, const std::string& soFilterString) {
    OnUiAction(fmt::format("{}_so", eventId), "SegmentOfferPopup", JsonValue::Object({{"soFilterString", soFilterString}}));
}
void StatsModuleImpl::TrackClickEvent(const std::string& buttonId, int count, const JsonValue& context) {
    TrackEvent("click", Params()
                            .Set("levelNum", app && app->playerProxy.HasPlayer() ? app->player().CampaignProgress() : 0)
                            .Set("buttonId", buttonId)
                            .Set("count", count)
                            .Set("clickContext", context)
                            .FillTownParams());
}
void StatsModuleImpl::OnRateUsShow() { OnUiAction("rateUsShow", ""); }
void StatsModuleImpl::OnRateUsRate() { OnUiAction("rateUsRate", ""); }

void StatsModuleImpl::OnUiAction(const std::string& actionType, const std::string& cause, std::optional<JsonValue> additionalParams) {
    TrackEvent("uiAction", Params()
                               .Set("actionType", actionType)
                               .Set("cause", cause.empty() ? JsonValue() : JsonValue(cause))
                               .SetIfKnown("additionalParams", additionalParams)
                               .FillContextAndGameParams());
}

// ---- personal offers

void StatsModuleImpl::OnDuvadeOfferGet(const DuvadeOfferDto& offer) {
    auto english = [](const OrderedMap<std::string, JsonValue>& texts) {
        const JsonValue* text = texts.Find("en");
        return text && text->IsText() ? *text : JsonValue();
    };
    JsonValue bundles = JsonValue::Array();
    for (const DuvadeOfferBundleDto& bundle : offer.bundles) {
        JsonValue items = JsonValue::Object();
        for (auto& [item, count] : bundle.items) items[item] = count;
        bundles.Items().push_back(JsonValue::Object({{"bundleId", bundle.bundleId},
                                                     {"productId", bundle.productId},
                                                     {"discount", bundle.discount ? JsonValue(*bundle.discount) : JsonValue()},
                                                     {"items", std::move(items)}}));
    }
    TrackEvent("duvadeOfferGet", Params()
                                     .Set("offerId", offer.offerId)
                                     .Set("offerName", english(offer.offerName))
                                     .Set("description", english(offer.description))
                                     .Set("created", offer.created)
                                     .Set("expires", offer.expires)
                                     .Set("marker", offer.marker)
                                     .Set("bundles", std::move(bundles))
                                     .Set("testStatus", offer.testStatus ? JsonValue(*offer.testStatus) : JsonValue()));
}
void StatsModuleImpl::OnDuvadeOfferShow(const std::string& offerId, int showCount) {
    TrackEvent("duvadeOfferShow", Params().Set("offerId", offerId).Set("showCount", showCount));
}
void StatsModuleImpl::OnDuvadeOfferClose(const std::string& offerId) { TrackEvent("duvadeOfferClose", Params().Set("offerId", offerId)); }
void StatsModuleImpl::OnDuvadeOfferBuyClick(const std::string& offerId, const std::string& bundleId) {
    TrackEvent("duvadeOfferBuyClick", Params().Set("offerId", offerId).Set("bundleId", bundleId));
}
void StatsModuleImpl::OnDuvadeOfferResponse(const std::string& offerId, const std::string& offerResponse,
                                            const std::optional<std::string>& purchasedBundleId) {
    TrackEvent("duvadeOfferResponse",
               Params().Set("offerId", offerId).Set("offerResponse", offerResponse).SetIfKnown("purchasedBundle", purchasedBundleId));
}
void StatsModuleImpl::OnDuvadeOfferTest(const std::string& testStatus) {
    TrackEvent("duvadeOfferTest", Params().Set("testStatus", testStatus.empty() ? JsonValue() : JsonValue(testStatus)));
}
Pending<> StatsModuleImpl::TrackGameplayMarker(std::string marker) {
    return reporter ? reporter->TrackGameplayMarker(marker) : Pending<>::Done();
}

// ---- videos

EventParams StatsModuleImpl::Ad(const std::string& placement, const std::string& provider) const {
    return Params().FillContextAndGameParams().Set("placement", placement).Set("provider", provider);
}
void StatsModuleImpl::OnAdStart(const std::string& placement, const std::string& provider) {
    TrackEvent("adStart", Ad(placement, provider));
}
void StatsModuleImpl::OnAdBreak(const std::string& placement, const std::string& provider) {
    TrackEvent("adBreak", Ad(placement, provider));
}
void StatsModuleImpl::OnAdFinish(const std::string& placement, const std::string& provider) {
    TrackEvent("adFinish", Ad(placement, provider));
}
void StatsModuleImpl::OnAdError(const std::string& placement, const std::string& provider, const std::string& error,
                                const std::string& errorCode) {
    TrackEvent("adError", Ad(placement, provider).Set("error", error).Set("errorCode", errorCode));
}
void StatsModuleImpl::OnAdIntStart(const std::string& placement, const std::string& provider) {
    TrackEvent("adIntStart", Ad(placement, provider));
}
void StatsModuleImpl::OnAdIntBreak(const std::string& placement, const std::string& provider) {
    TrackEvent("adIntBreak", Ad(placement, provider));
}
void StatsModuleImpl::OnAdIntFinish(const std::string& placement, const std::string& provider) {
    TrackEvent("adIntFinish", Ad(placement, provider));
}
void StatsModuleImpl::OnAdIntError(const std::string& placement, const std::string& provider, const std::string& error,
                                   const std::string& errorCode) {
    TrackEvent("adIntError", Ad(placement, provider).Set("error", error).Set("errorCode", errorCode));
}

// ---- to third-party libraries

void StatsModuleImpl::LogToFirebase(FirebaseEvent event) const {
    if (sdks) sdks->LogEvent(std::move(event));
}
std::string StatsModuleImpl::PlayGamesUserId() const { return app ? app->Get<GamesServiceSdk>().UserId() : ""; }
void StatsModuleImpl::SendAttributionEvent(const std::string& name, const std::map<std::string, std::string>& values) {
    if (sdks) sdks->SendEvent(name, values);
}
void StatsModuleImpl::LogInAppPurchase(float amount, const std::string& currency) {
    if (app) app->Get<FacebookModule>().LogInAppPurchase(currency, amount);
}

bool StatsModuleImpl::RequestAdvertisingId(AdvertisingAnswer onAnswer) {
    if (!app || !HasConsent(*app)) return false;
    return app->Get<AdvertisingIdSdk>().Request([game = std::weak_ptr(sdks), onAnswer = std::move(onAnswer)](
                                                    const std::string& id, bool trackingEnabled, const std::string& error) {
        if (!game.expired()) onAnswer(id, trackingEnabled, error);
    });
}

// ---- for the developer console

void StatsModuleImpl::SetUrl(const std::optional<std::string>& url) { reporter->SetUrl(url); }
std::string StatsModuleImpl::GetLastResultMsg() { return reporter->GetLastResultMsg(); }
std::optional<std::string> StatsModuleImpl::GetDevUrl() { return Reporter::AddressOf(GameSettings::Get().reportsDevServer); }
std::optional<std::string> StatsModuleImpl::GetProdUrl() { return Reporter::AddressOf(GameSettings::Get().reportsServer); }
void StatsModuleImpl::OnTestEvent() {
    TrackEvent("testEvent");
    Machine::Ask(
        [this](const Machine& machine) { TrackEvent("testEventSysInfo", Params().Set("sysInfo", Params().FillSysInfo(machine).data)); });
}
