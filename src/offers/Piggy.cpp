#include "offers/Piggy.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/Purchases.h"
#include "engine/GlobalRandom.h"
#include "engine/motion/Tween.h"
#include "engine/overlay/Gui.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/text/TextParser.h"
#include "offers/OfferKinds.h"
#include "offers/OfferManager.h"
#include "shop/Products.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/Panes.h"

using PiggyEvents::maxCoinsToBuy, PiggyEvents::minCoinsToBuy;

static const InAppProduct& Product() { return InAppProducts::zqPiggyFor3; }
static std::string WithCoin(int count) { return fmt::format("<sprite=\"coin\" index=0> {}", count); }
static float Share(int coins) { return static_cast<float>(std::min(coins, maxCoinsToBuy)) / static_cast<float>(maxCoinsToBuy); }

// ---- the pig

void PiggyBankLook::Show(int count) {
    // The coins behind the glass, in pixels: their height in a full pig, how far they rise, and the height of their picture.
    constexpr float fullHeight = 290, rise = 268, pictureHeight = 300;
    const float down = rise * (1 - Share(count));
    auto& heap = coins->GetRectTransform();
    heap.SetAnchoredPosition({heap.AnchoredPosition().x, -36 - down});
    coins->fillAmount = (fullHeight - down) / pictureHeight;
    stuckCoin->SetActive(count >= maxCoinsToBuy);
    look = count >= maxCoinsToBuy ? "full" : count >= minCoinsToBuy ? "ready" : "hungry";
    face->sprite = ResourcesHelper::LoadSprite("piggy-face-" + look);
}
void PiggyBankLook::BlinkLater() {
    Invoke(3 + 2 * static_cast<float>(GlobalRandom().NextDouble()), [this] {
        face->sprite = ResourcesHelper::LoadSprite("piggy-face-blink");
        Invoke(0.12f, [this] {
            face->sprite = ResourcesHelper::LoadSprite("piggy-face-" + look);
            BlinkLater();
        });
    });
}
void PiggyBankLook::DropCoin() {
    if (look == "full") return;
    const float above = fallingCoin->AnchoredPosition().y;
    Tweens::AnchorMoveY(fallingCoin.get(), -above, 0.55f).SetEase(Ease::InQuad).OnComplete([this, above] {
        fallingCoin->SetAnchoredPosition({0, above});
        Hop();
    });
}
void PiggyBankLook::Hop() {
    if (transform->LocalScale().x != transform->LocalScale().y) return; // the pig is distorted, so it is still hopping
    const float size = transform->LocalScale().x, ground = transform->LocalPosition().y;
    Tweens::NewSequence(this)
        .Append(Tweens::Scale(transform, {size * 1.06f, size * 0.94f, 1}, 0.09f))
        .Append(Tweens::Scale(transform, {size * 0.98f, size * 1.03f, 1}, 0.1f))
        .Join(Tweens::LocalMoveY(transform, ground + 24, 0.1f))
        .Append(Tweens::LocalMoveY(transform, ground, 0.16f).SetEase(Ease::InQuad))
        .AppendCallback([this, size] { transform->SetLocalScale(size); });
}

// ---- the button

void PiggyEventBtn::Init(App& newApp, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    progressContainer->SetActive(false);
    StartTimer(1);
    InvokeRepeating(0, 1, [this] { UpdateBtn(); });
    UpdateCoins();
}
void PiggyEventBtn::UpdateCoins() {
    const int coins = app->player().piggyBank.coins;
    rootClickable->SetSprite(ResourcesHelper::LoadSprite(coins < minCoinsToBuy ? "token-piggy-hungry" : "token-piggy-full"));
    coinsText->SetText(coins < maxCoinsToBuy ? WithCoin(coins) : TextId::universal_fullText.GetText());
}
void PiggyEventBtn::UpdateBtn() {
    const EventState* state = app->player().bundleEvents.GetOrNull(eventMeta.id);
    if (state && !progressContainer->IsActive()) ShowMark(false, true);
    else HideMark();
}
void PiggyEventBtn::OnUiEvent(const UIEvent& event) {
    if (!app) return;
    if (event.Is<UIEventChangeLang>()) UpdateCoins();
    const auto* bought = event.As<BuyInAppEvent>();
    if (!bought || bought->inAppProductId != Product().productId) return;
    UpdateCoins();
    FlyOwnCoins(*app, bought->rewards->front().amount, *rootClickable->transform);
}

void PiggyEventBtn::SetWinScreenMode(const EventScores& scores) {
    if (!scores.contains(eventMeta.id)) return;
    rootClickable->SetEnabled(false);
    const int before = std::max(0, app->player().piggyBank.coins - GainOf(scores));
    ShowProgress(before, maxCoinsToBuy);
    progressText->SetText(std::to_string(before));
    coinsText->object->SetActive(false);
}
void PiggyEventBtn::RunWinAnim(const EventScores& scores) {
    const int gained = GainOf(scores);
    if (gained < 1) return;
    const int now = std::min(app->player().piggyBank.coins, maxCoinsToBuy), before = std::max(0, app->player().piggyBank.coins - gained);
    ShowGain(gained, now < maxCoinsToBuy ? "Active" : "Full");
    Tweens::Int(this, before, now, 1, [this](int coins) {
        progress->SetValue(Share(coins), false);
        progressText->SetText(coins < maxCoinsToBuy ? std::to_string(coins) : TextId::universal_fullText.GetText());
    });
}

// ---- the popup

PiggyPopup& PiggyPopup::Init(App& newApp, const BundleEventMeta& meta) {
    app = &newApp;
    event = meta;
    app->Get<PayController>().TryInitialize();
    static_cast<void>(app->player().bundleEvents.Get(event.id)); // throws if the player has no such event
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    infoButton->onClick.Add(this, [this] { GoIn(Templates::Create<PiggyTutorial>().Init()); });
    buyBtn->isCostly = true;
    buyBtn->onClick.Add(this, [this] { OnBuyClicked(); });
    admPane = AdmPane(*app, this, {210, 450});
    minPriceTxt->SetText(std::to_string(minCoinsToBuy));
    maxPriceTxt->SetText(std::to_string(maxCoinsToBuy));
    ShowCoins();
    guiCoins = std::to_string(coinsCount);
    UpdatePriceText();
    Initialized();
    return *this;
}

void PiggyPopup::ShowCoins() {
    coinsCount = std::min(app->player().piggyBank.coins, maxCoinsToBuy);
    const bool isFull = coinsCount >= maxCoinsToBuy;
    coinsCountTxt->SetText(isFull ? TextId::universal_fullText.GetText() : WithCoin(coinsCount));
    progressBar->SetValue(Share(coinsCount), false);
    pig->Show(coinsCount);
    LocalizedText::Of(*descriptionTxt)
        .Initialize(
            coinsCount < minCoinsToBuy
                ? UILocalizedTextData::WithReplaceConst(TextId::piggy_startEventDlg_Descr.Key(), "{1}", std::to_string(minCoinsToBuy))
                : UILocalizedTextData((isFull ? TextId::piggy_startEventDlg_full : TextId::piggy_startEventDlg_collected).Key()));
}
void PiggyPopup::UpdatePriceText() {
    const auto price = app->Get<PayController>().GetPrice(Product().productId);
    isPriceReady = price.has_value();
    buyBtn->SetText(TextId::piggy_startEventDlg_buyBtn.GetText(price ? price->title : "..."));
}
void PiggyPopup::OnUiEvent(const UIEvent& heard) {
    if (!app) return;
    if (heard.Is<PricesLoadedEvent>()) UpdatePriceText();
    if (heard.Is<BuyInAppEvent>()) ShowCoins(); // a payment made earlier may arrive now, and empty the pig
}
void PiggyPopup::OnUpdate() {
    if (State() != UITaskState::running) return;
    const bool isHungry = coinsCount < minCoinsToBuy; // if so, a tap on the button shows how many coins are needed
    buyBtn->SetInteractable(isHungry || (isPriceReady && !OfferManager::Of(*app).IsPaying()));
}

void PiggyPopup::BeforeFirstShow() {
    InvokeRepeating(0, 1, [this] { UpdateTimer(); });
    app->commands->CheckAndExecute(BundleEventPopupShownCommand{event.id, ServerTime::GetUtcNow()});
    Invoke(0.6f, [this] { pig->DropCoin(); });
}
void PiggyPopup::UpdateTimer() {
    if (const EventState* state = app->player().bundleEvents.GetOrNull(event.id))
        ShowTimeLeft(*timerTxt, event.GetDisplayFinishTime(*state));
}

void PiggyPopup::OnBuyClicked() {
    if (coinsCount < minCoinsToBuy) {
        if (!flyText->IsPlayAnimNow)
            flyText->PlayFlyTextAnim({50, TextId::piggy_startEventDlg_tooltip_notEnoughCoins.GetText(minCoinsToBuy), 1.5f});
        return;
    }
    OfferManager& manager = OfferManager::Of(*app);
    if (manager.IsPaying()) return;
    Sounds::PlayBuyCoins();
    manager.Buy(Product(), {.place = {.kind = OfferKind::piggy, .eventId = event.id}, .goods = {ItemReward::Coins(coinsCount)}}, "piggy");
    HideAndClose();
}
void PiggyPopup::Show(Callback onComplete) {
    ShowCoins();
    UpdatePriceText();
    CommonPopup::Show(std::move(onComplete));
}
void PiggyPopup::Hide(Callback onComplete) {
    CommonPopup::Hide(std::move(onComplete));
    app->Get<PayController>().MaybeRestoreFullscreen();
}

void PiggyPopup::OnGui() {
    if (!admPane.StartGui()) return;
    Gui::Row row;
    Gui::Space(2);
    Gui::Label("Coins:");
    Gui::TextField(guiCoins, {.width = 50});
    if (!Gui::Button("Apply", {.width = 60})) return;
    const int typed = std::min(TextParser::Int(guiCoins).value_or(0), maxCoinsToBuy);
    app->commands->ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) { player.piggyBank.coins = typed; }});
    ShowCoins();
}

PiggyTutorial& PiggyTutorial::Init() {
    for (auto& button : {closeBtn, okBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

EventKind PiggyKind() {
    return PaidEventKind(
        [](BundleEventCtl& hub, const BundleEventMeta& meta) {
            auto& button = hub.right().CreateAndAddButton<PiggyEventBtn>();
            button.Init(hub.app(), meta);
            hub.OpenOnTap<PiggyPopup>(button);
        },
        true);
}
