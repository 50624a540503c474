#include "offers/SegmentOfferPopup.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "engine/overlay/Gui.h"
#include "events/core/BundleEventCtl.h"
#include "events/core/EventPacks.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"
#include "offers/OfferKinds.h"
#include "offers/OfferManager.h"
#include "offers/SegmentRows.h"
#include "offers/StepTab.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/Panes.h"

static const Log logger = Log::create<SegmentOfferPopup>();

// ---- a window

std::vector<std::vector<Reward>> SegmentOfferHouseWindow::GroupRewardsToBoards(std::vector<Reward> rewards) {
    std::vector<std::vector<Reward>> groups;
    const size_t count = rewards.size();
    if (const auto coins = std::ranges::find_if(rewards, &Reward::IsCoins); coins != rewards.end()) {
        groups.push_back({*coins});
        rewards.erase(coins);
    }
    for (size_t i = 0; i < rewards.size(); i += 2)
        groups.emplace_back(rewards.begin() + static_cast<std::ptrdiff_t>(i),
                            rewards.begin() + static_cast<std::ptrdiff_t>(std::min(i + 2, rewards.size())));
    if (groups.size() > 4) {
        logger.warn(fmt::format("Too much rewards: {}, board count: {}, stripping to 4 boards", count, groups.size()));
        groups.resize(4);
    }
    return groups;
}

void SegmentOfferHouseWindow::Init(const App& newApp, const SegmentOfferProduct& newProduct, bool isVkSale) {
    app = &newApp;
    product = &newProduct;
    struct Look {
        float size, spacing, up;
    };
    static constexpr Look looks[] = {{1, 0, 0}, {1, 144, 0}, {0.86f, 96, 6}, {0.57f, 74, 8}};
    const auto groups = GroupRewardsToBoards(product->rewards);
    const Look look = looks[groups.size() - 1];
    for (size_t i = 0; i < groups.size(); ++i) {
        auto& board = Templates::Load("OfferBoard").Copy(boards.get()).GetRectTransform();
        board.SetAsFirstSibling(); // the rope of this board is drawn behind the board above
        board.SetLocalScale(look.size);
        board.SetAnchoredPosition({0, look.up + look.spacing * (static_cast<float>(groups.size() - 1) / 2 - static_cast<float>(i))});
        for (size_t j = 0; j < groups[i].size(); ++j) {
            auto& icon = Templates::Create<OfferIcon>(Templates::Under(board));
            icon.Init(groups[i][j], OfferIcon::forSale);
            icon.transform->SetLocalScale(0.86f);
            icon.GetRectTransform().SetAnchoredPosition({groups[i].size() == 1 ? 0 : j == 0 ? -42.0f : 42.0f, 6});
        }
    }
    saleVkBadge->SetActive(isVkSale);
    saleBadge->SetActive(product->discountPercent.has_value());
    if (product->discountPercent) saleTxt->SetText(TextId::segmentOffer_saleOff.GetText(*product->discountPercent));
    UpdatePriceText();
}
void SegmentOfferHouseWindow::UpdatePriceText() {
    const auto price = product->iap ? app->Get<PayController>().GetPrice(product->iap->productId) : std::nullopt;
    isPriceReady = !product->iap || price;
    buyBtn->SetText(!product->iap ? TextId::universal_freePrice.GetText() : price ? price->title : "...");
}

// ---- the popup

SegmentOfferPopup& SegmentOfferPopup::Init(App& newApp, const BundleEventMeta& meta, const SegmentOfferRow& newRow) {
    app = &newApp;
    event = meta;
    row = newRow;
    app->Get<PayController>().TryInitialize();
    admPane = AdmPane(*app, this, {210, 220});
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    const bool isVkSale = event.segmentOffer && event.segmentOffer->vkSale && (app->platform.isVk || app->platform.isEditor);
    saleVkBadge->SetActive(isVkSale);
    pack2->SetActive(row.products.size() == 2);
    pack3->SetActive(row.products.size() == 3);
    windows = (row.products.size() == 2 ? pack2 : pack3)->GetAllInChildren<SegmentOfferHouseWindow>();
    for (size_t i = 0; i < windows.size(); ++i) {
        windows[i]->Init(*app, row.products.at(i), isVkSale);
        windows[i]->buyBtn->isCostly = row.products.at(i).iap;
        windows[i]->buyBtn->onClick.Add(this, [this, i] { OnBuyClick(static_cast<int>(i)); });
    }
    app->Get<StatsModule>().OnSegmentOfferPopupShow(event.id, row.MakeRowFilterString());
    Initialized();
    return *this;
}
void SegmentOfferPopup::BeforeFirstShow() {
    InvokeRepeating(0, 1, [this] { UpdateTimer(); });
}
void SegmentOfferPopup::UpdateTimer() {
    if (const EventState* state = app->player().bundleEvents.GetOrNull(event.id)) ShowTimeLeft(*timer, event.GetDisplayFinishTime(*state));
}

bool SegmentOfferPopup::IsTaken(int window) const {
    const auto& taken = app->player().bundleEvents.Get(event.id).segmentOffer.boughtProducts;
    return Contains(taken, window);
}
bool SegmentOfferPopup::IsSoldOut() const { return app->player().bundleEvents.Get(event.id).finished; }
void SegmentOfferPopup::RestoreWindowsState() {
    for (size_t i = 0; i < windows.size(); ++i) {
        windows[i]->OpenClose(IsTaken(static_cast<int>(i)), false);
        windows[i]->UpdatePriceText();
    }
    if (isGiving) return;
    giftBox->SetInt("open", IsSoldOut() ? 2 : 0);
    if (IsSoldOut()) LocalizedText::Of(*tip).Initialize(UILocalizedTextData(TextId::segmentOffer_purchase2.Key()));
}
void SegmentOfferPopup::Show(Callback onComplete) {
    isShown = false;
    CommonPopup::Show([this, onComplete = std::move(onComplete)] {
        isShown = true;
        if (onComplete) onComplete();
        // The player may have opened all these windows without getting the gift box, because the house had more windows at that
        // time. Then the gift box opens now.
        if (!isGiving && OfferManager::Of(*app).owed.TakeGiftBox(event.id)) {
            SetGiving(true);
            OpenGiftBox();
        }
    });
    RestoreWindowsState();
}

// Credits purchases that are already paid, one after the other: each waits until the previous one has been shown.
void SegmentOfferPopup::OnUpdate() {
    for (auto* window : windows) window->SetCanBuy(!app->Get<PayController>().IsBuying());
    if (!isShown || isGiving || State() != UITaskState::running) return;
    OfferManager& manager = OfferManager::Of(*app);
    if (const auto paid = manager.FindOwed(OfferKind::house, event.id); paid && manager.owed.CompletePurchase(*paid))
        ShowTaken(paid->place.index, paid->goods);
}
void SegmentOfferPopup::OnUiEvent(const UIEvent& heard) {
    if (heard.Is<PricesLoadedEvent>())
        for (auto* window : windows) window->UpdatePriceText();
}

void SegmentOfferPopup::OnBuyClick(int window) {
    if (isGiving) return;
    if (IsTaken(window)) return logger.error(fmt::format("Already bought product: {}", window));
    Sounds::PlayClick();
    const SegmentOfferProduct& product = row.products[static_cast<size_t>(window)];
    OfferManager& manager = OfferManager::Of(*app);
    if (product.iap)
        manager.Buy(*product.iap, {.place = Place(window), .goods = product.rewards, .segment = row.MakeRowFilterString()},
                    "SegmentOfferPopup");
    else if (manager.owed.TakeGift(Place(window), product.rewards, row.MakeRowFilterString())) ShowTaken(window, product.rewards);
}

void SegmentOfferPopup::SetGiving(bool value) {
    isGiving = value;
    SetInteractable(true);
}
void SegmentOfferPopup::ShowTaken(int window, const std::vector<Reward>& goods) {
    SetGiving(true);
    Sounds::PlayBuyPack();
    // If the house showed a longer row of windows at the time of the purchase, the bought window may not exist here.
    if (static_cast<size_t>(window) < windows.size()) windows[static_cast<size_t>(window)]->OpenClose(true, true);
    Invoke(windowOpenAnimDuration, [this, goods] {
        auto& screen = Templates::Create<SimpleRewardsScreen>().Init(*app, goods, std::nullopt).For(TextId::segmentOffer_purchase2);
        if (IsSoldOut()) screen.later = row.soldOutRewards;
        screen.onFinish.Add(this, [this] {
            if (IsSoldOut()) OpenGiftBox();
            else SetGiving(false);
        });
        GoIn(screen);
    });
}
void SegmentOfferPopup::OpenGiftBox() {
    if (row.soldOutRewards.empty()) return SetGiving(false);
    // Waits a frame: if this popup is just about to return, its animations begin again.
    Invoke(0, [this] { giftBox->SetInt("open", 1); });
    Sounds::PlayChestOpen();
    Invoke(boxOpenAnimDuration, [this] {
        auto& screen = Templates::Create<SimpleRewardsScreen>().Init(*app, row.soldOutRewards, std::nullopt);
        screen.onFinish.Add(this, [this] { SetGiving(false); });
        GoIn(screen);
    });
}

void SegmentOfferPopup::OnGui() {
    if (!admPane.StartGui()) return;
    if (Gui::Button("RestoreWindowsState", {.width = 200})) RestoreWindowsState();
    Gui::Space(10);
    for (size_t i = 0; i < windows.size(); ++i)
        if (Gui::Button(fmt::format("Window #{}: {}", i + 1, windows[i]->IsOpen() ? "close" : "open"), {.width = 200}))
            windows[i]->OpenClose(!windows[i]->IsOpen(), true);
    Gui::Space(10);
    if (Gui::Button("Test final OpenGiftBox", {.width = 200}) && !isGiving) {
        SetGiving(true);
        OpenGiftBox();
    }
}

// ---- the button in town

void SegmentOfferEventBtn::Init(App& newApp, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    StartTimer(1);
    InvokeRepeating(0, 1, [this] { UpdateBtn(); });
}
void SegmentOfferEventBtn::UpdateState() {
    EventBtn::UpdateState();
    // A newer events file may have nothing for this player.
    if (!SegmentRows::For(*app, eventMeta, OfferManager::Of(*app).clicks.SegmentOf(eventMeta.id))) DestroySelf();
}
void SegmentOfferEventBtn::UpdateBtn() {
    exclamationMark->SetActive(OfferManager::Of(*app).FindOwed(OfferKind::house, eventMeta.id).has_value());
}

// Runs once the player's spending profile is known, which may take a while. If no row of the offer fits the player, the town gets
// no button for it.
static void AddHouse(BundleEventCtl& hub, const BundleEventMeta& meta) {
    App& app = hub.app();
    const std::string kept = OfferManager::Of(app).clicks.SegmentOf(meta.id);
    const SegmentOfferRow* row = SegmentRows::For(app, meta, kept, [](const std::string& fault) { logger.warn(fault); });
    if (!row) return;
    if (hub.HasButton(EvtType::segmentOffer))
        return logger.warn(fmt::format("Cannot add second segment offer {}, controller already initialized", meta.ToString()));
    logger.info("Selected segmentOfferRow for " + row->MakeRowFilterString());
    auto& button = hub.right().CreateAndAddCustomButton<SegmentOfferEventBtn>(
        EventPack::TemplateOf(meta, meta.segmentOffer->vkSale ? "SegmentOfferEventBtnVkSale" : "SegmentOfferEventBtn"));
    button.Init(app, meta);
    auto create = [&app, row = *row](const BundleEventMeta& offer) -> SegmentOfferPopup& {
        // Selects the row of windows again. A newer events file or a purchase may have changed it since the button was created.
        const SegmentOfferRow* now = SegmentRows::For(app, offer, OfferManager::Of(app).clicks.SegmentOf(offer.id));
        return Templates::Create<SegmentOfferPopup>(EventPack::TemplateOf(offer, "SegmentOfferPopup")).Init(app, offer, now ? *now : row);
    };
    hub.OpenOnTap<SegmentOfferPopup>(button, create);
    hub.AddedEventPopupTask(meta, [&app, create, button = Ref<SegmentOfferEventBtn>(button)](const ActiveEventMeta& event) -> UITaskRef {
        const DateTime now = ServerTime::GetUtcNow();
        if (!button || !event.state.IsEventPopupCanBeShownDaily(now)) return {};
        app.commands->CheckAndExecute(BundleEventPopupShownCommand{event.meta.id, now});
        return create(event.meta);
    });
}
EventKind SegmentOfferKind() {
    return PaidEventKind([](BundleEventCtl& hub, const BundleEventMeta& meta) {
        if (!meta.segmentOffer) return;
        if (hub.app().Get<UserAnalyticsManager>().GetCachedPlayerInfo()) return AddHouse(hub, meta);
        hub.app().Get<UserAnalyticsManager>().GetDataOnReady(&hub, [&hub, id = meta.id](const UserAnalyticsDto&) {
            if (const BundleEventMeta* now = hub.app().game->events.GetBundleEventMeta(id)) AddHouse(hub, *now);
        });
    });
}
