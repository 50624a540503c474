#include "offers/DuvadeOfferPopup.h"
#include "engine/draw/Screen.h"
#include "offers/OfferManager.h"
#include "shop/Products.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/NLS.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Reports.h"
#include "ui/services/Shop.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/Panes.h"

// ---- a tile

static constexpr size_t mostInARow = 3; // items in one row, without the coins; more items take two rows

struct Basket {
    int coins = 0;
    std::vector<Reward> things; // everything except the coins
};
static Basket Unpack(const DuvadeOfferBundleDto& bundle) {
    Basket basket{.things = DuvadeTools::PrepareBundleItems(bundle.items)};
    std::erase_if(basket.things, [&](const Reward& reward) {
        if (reward.IsCoins()) basket.coins += reward.amount;
        return reward.IsCoins();
    });
    return basket;
}

void DuvadeOfferPopupTile::Init(const App& newApp, const DuvadeOfferBundleDto& bundle, float pileSize, bool isCrowded) {
    app = &newApp;
    bundleId = bundle.bundleId;
    productId = bundle.productId;
    auto [coins, things] = Unpack(bundle);
    std::ranges::stable_sort(things, {}, [](auto& reward) { return static_cast<int>(reward.GetItemId()); });
    moneyPane->SetActive(coins > 0);
    moneyTxt->SetText(std::to_string(coins));
    hasDiscount = bundle.discount.value_or(0) > 0;
    if (hasDiscount) saleTxt->SetText(TextId::duvadeOffer_saleOff.GetText(*bundle.discount));
    ChooseLooks(coins, things);
    PlacePile(pileSize, isCrowded);
    AddItems(things, isCrowded);
    UpdatePriceField();
    SelectActiveOrBoughtPane(bundle.bought);
}
void DuvadeOfferPopupTile::ChooseLooks(int coins, const std::vector<Reward>& things) {
    static constexpr const char* frames[] = {"offer-tile-sky", "offer-tile-honey", "offer-tile-gold"};
    static constexpr const TextId0* bought[] = {&TextId::duvadeOffer_bought1, &TextId::duvadeOffer_bought2, &TextId::duvadeOffer_bought3};
    const size_t tier = productId == InAppProducts::zqIo1.productId ? 0 : productId == InAppProducts::zqIo1_5.productId ? 1 : 2;
    background->sprite = ResourcesHelper::LoadSprite(frames[things.size() > 6 ? 2 : tier]);
    boughtTxt->SetText(bought[tier]->GetText());

    const bool onlyCoupons = std::ranges::all_of(things, [](auto& reward) { return reward.GetItemId() == ItemId::decorCoupon; });
    const char* heap = onlyCoupons ? "offer-pile-coupons" : "offer-pile";
    if (coins > 0) heap = coins < 2'000 ? "offer-pile-coins-1" : coins < 5'000 ? "offer-pile-coins-2" : "offer-pile-coins-3";
    pile->sprite = ResourcesHelper::LoadSprite(heap);
}
// The pile of coins has the same space in all tiles of an offer: as much as the fullest tile leaves free. The pile's lower end is
// drawn behind the number of coins.
void DuvadeOfferPopupTile::PlacePile(float pileSize, bool isCrowded) {
    auto& money = moneyPane->GetRectTransform();
    if (isCrowded) money.SetAnchoredPosition({0, 78});
    const float size = pileSize * (isCrowded ? 0.84f : 1);
    auto& basket = pile->GetRectTransform();
    basket.SetLocalScale(size);
    basket.SetAnchoredPosition({0, money.AnchoredPosition().y + 11 + size * basket.Size().y / 2});
}
// Up to `mostInARow` items take one row. The fewer they are, the larger they are drawn. More items take two rows.
void DuvadeOfferPopupTile::AddItems(const std::vector<Reward>& things, bool isCrowded) {
    const size_t count = things.size(), columns = count <= mostInARow ? count : (count + 1) / 2;
    const bool hasTwoRows = count > columns;
    constexpr float roomForRow = 404; // pixels
    static constexpr float sides[] = {100, 146, 128, 106};
    float side = hasTwoRows ? 100 : sides[count], gap = 18;
    if (columns > 3) side = std::min(84.0f, roomForRow / static_cast<float>(columns) - 8), gap = 10;
    for (size_t i = 0; i < count; ++i) {
        auto& icon = Templates::Create<OfferIcon>(Templates::Under(*itemContainer));
        icon.Init(things[i], OfferIcon::forSale);
        icon.transform->SetLocalScale(side / 100);
        const size_t row = i / columns, inRow = std::min(columns, count - row * columns);
        const float x = (side + gap) * (static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2);
        const float y = hasTwoRows ? (row == 0 ? 62 : -46) : isCrowded ? 8 : 0;
        icon.GetRectTransform().SetAnchoredPosition({x, y});
    }
}
void DuvadeOfferPopupTile::SelectActiveOrBoughtPane(bool bought) {
    activePane->SetActive(!bought);
    boughtPane->SetActive(bought);
    salePane->SetActive(!bought && hasDiscount);
}
void DuvadeOfferPopupTile::UpdatePriceField() {
    const auto price = app->Get<PayController>().GetPrice(productId);
    isPriceReady = price.has_value();
    buyBtn->SetText(isPriceReady ? price->title : "...");
}

// ---- the popup

static void SetFieldText(Label& label, const OrderedMap<std::string, JsonValue>& byLanguage) {
    label.object->SetActive(!byLanguage.empty());
    label.SetText(NLS::GetTextFromHashtable(JsonValue::Object({byLanguage.begin(), byLanguage.end()})).value_or(""));
}

// Returns a function that returns the scale of a bundle's pile of coins. It depends only on the price: 1 for the most expensive
// bundle, less for cheaper ones.
static std::function<float(const DuvadeOfferBundleDto&)> PileSizes(const std::vector<DuvadeOfferBundleDto>& bundles) {
    auto price = [](const DuvadeOfferBundleDto& bundle) {
        auto product = InAppProducts::duvadeProductMap.find(bundle.productId);
        return product == InAppProducts::duvadeProductMap.end() ? 1.0f : static_cast<float>(product->second->revenueInUsd.ToDouble());
    };
    float dearest = 0;
    for (auto& bundle : bundles) dearest = std::max(dearest, price(bundle));
    return [=](auto& bundle) { return std::max(0.8f, 1 - 0.07f * std::log2(dearest / price(bundle))); };
}

DuvadeOfferPopup& DuvadeOfferPopup::Init(App& newApp, const DuvadeOfferDto& newOffer) {
    app = &newApp;
    offer = newOffer;
    app->Get<PayController>().TryInitialize();
    closeBtn->onClick.Add(this, [this] { HideAndClose(); });
    SetFieldText(*title, offer.offerName);
    SetFieldText(*descriptionTxt, offer.description);
    timerPane->SetActive(offer.expires != 0);
    if (offer.expires != 0) InvokeRepeating(0, 0.5f, [this] { ShowTimeLeft(*timerTxt, DateTime::FromUnixSeconds(offer.expires)); });
    const bool isCrowded = std::ranges::any_of(offer.bundles, [](auto& bundle) { return Unpack(bundle).things.size() > mostInARow; });
    const auto pileSize = PileSizes(offer.bundles);
    for (size_t i = 0; i < offer.bundles.size(); ++i) {
        auto& tile = Templates::Create<DuvadeOfferPopupTile>(Templates::Under(*tileContainer));
        tile.Init(*app, offer.bundles[i], pileSize(offer.bundles[i]), isCrowded);
        tile.buyBtn->isCostly = true;
        tile.buyBtn->onClick.Add(this, [this, &bundle = offer.bundles[i]] { OnBuyClicked(bundle); });
        tiles.push_back(&tile);
    }
    Initialized();
    return *this;
}
// The popup is as wide as its tiles. A wide window has room for one row of three tiles, a portrait window for two rows of two. If
// there are more tiles, the next one is partly visible, and the tiles can be scrolled.
void DuvadeOfferPopup::ArrangeParts() {
    CommonPopup::ArrangeParts();
    constexpr Vec2 tileSize{482, 684}; // including the gap to the next tile
    constexpr float rim = 57, besides = 76, heightOfOneRow = 904;
    const bool isUpright = !Screen::IsLandscape();
    const size_t rows = isUpright && tiles.size() > 2 ? 2 : 1, columns = (tiles.size() + rows - 1) / rows, fitting = isUpright ? 2 : 3;
    const bool fits = columns <= fitting;
    const float all = tileSize.x * static_cast<float>(columns) + 2 * rim, more = tileSize.y * static_cast<float>(rows - 1);
    root->SetSize({fits ? std::max(1000.0f, all) : (static_cast<float>(fitting) + 0.4f) * tileSize.x + rim, heightOfOneRow + more});
    tileContainer->SetSizeAlong(0, (fits ? root->Size().x : all) - besides);
    scrollView->SetEnabled(!fits);
    if (fits) tileContainer->SetAnchoredPosition({0, tileContainer->AnchoredPosition().y});
    for (size_t i = 0; i < tiles.size(); ++i) {
        const size_t row = i / columns, inRow = fits ? std::min(columns, tiles.size() - row * columns) : columns;
        const float x = static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2;
        tiles[i]->GetRectTransform().SetAnchoredPosition({tileSize.x * x, more / 2 - tileSize.y * static_cast<float>(row)});
    }
    FitTitle();
}
// An offer's title can have any length. The ribbon grows with it, as far as the close button; a longer title takes two lines.
void DuvadeOfferPopup::FitTitle() {
    constexpr float tails = 216, besides = 260, shortest = 840, twoLines = 92, smallestLetters = 24; // pixels
    auto& ribbon = title->transform->Parent()->GetRectTransform();
    const float wanted = std::min(title->PreferredSize().x + tails, root->Size().x - besides);
    ribbon.SetSizeAlong(0, std::max(wanted, shortest));
    title->GetRectTransform().SetSizeAlong(1, twoLines);
    title->wrap = true;
    title->minSize = smallestLetters;
}
void DuvadeOfferPopup::BeforeFirstShow() {
    if (!offer.IsFake()) app->Get<StatsModule>().OnDuvadeOfferShow(offer.offerId, offer.showCount);
}
void DuvadeOfferPopup::OnUiEvent(const UIEvent& heard) {
    if (heard.Is<PricesLoadedEvent>())
        for (auto* tile : tiles) tile->UpdatePriceField();
}

void DuvadeOfferPopup::Show(Callback onComplete) {
    isShown = false;
    for (auto* tile : tiles) tile->UpdatePriceField();
    CommonPopup::Show([this, onComplete = std::move(onComplete)] {
        isShown = true;
        if (onComplete) onComplete();
    });
}
void DuvadeOfferPopup::OnUpdate() {
    for (auto* tile : tiles) tile->SetCanBuy(!app->Get<PayController>().IsBuying());
    if (!isShown || isGiving || State() != UITaskState::running) return;
    OfferManager& manager = OfferManager::Of(*app);
    if (!app->player().inAppProducts.delayed.empty())
        for (auto& paid : manager.owed.All())
            if (paid.isPlaceFree && paid.place.offerId == offer.offerId && !offer.offerId.empty() && manager.owed.CompletePurchase(paid))
                return PlayPaymentReceived(paid);
}

void DuvadeOfferPopup::OnBuyClicked(const DuvadeOfferBundleDto& bundle) {
    OfferManager& manager = OfferManager::Of(*app);
    if (isGiving || manager.IsPaying()) return;
    Sounds::PlayClick();
    if (!offer.IsFake()) app->Get<StatsModule>().OnDuvadeOfferBuyClick(offer.offerId, bundle.bundleId);
    const OfferPlace place{.kind = OfferKind::personal, .offerId = offer.offerId, .bundleId = bundle.bundleId};
    manager.Buy(*InAppProducts::duvadeProductMap.at(bundle.productId),
                {.place = place, .goods = DuvadeTools::PrepareBundleItems(bundle.items)}, offer.marker);
}
void DuvadeOfferPopup::PlayPaymentReceived(const OwedPurchase& paid) {
    isGiving = true;
    auto& screen = Templates::Create<SimpleRewardsScreen>().Init(*app, paid.goods, std::nullopt).For(TextId::segmentOffer_purchase2);
    screen.onFinish.Add(this, [this, bundleId = paid.place.bundleId] {
        isGiving = false;
        for (auto* tile : tiles)
            if (tile->BundleId() == bundleId) tile->SelectActiveOrBoughtPane(true);
    });
    GoIn(screen);
}

// ---- the button in town

void DuvadeEventBtn::Init(App& newApp) {
    BaseInit(newApp);
    StartTimer(1);
}
void DuvadeEventBtn::SetOffer(const DuvadeOfferDto& offer, bool isOwed) {
    finishTime = offer.expires == 0 ? std::nullopt : std::optional(DateTime::FromUnixSeconds(offer.expires));
    if (title) SetFieldText(*title, offer.offerName);
    tileContainer->SetActive(finishTime.has_value());
    exclamationMark->SetActive(isOwed || !finishTime);
}
