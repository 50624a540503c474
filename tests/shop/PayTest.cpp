#include "commands/families/Purchases.h"
#include "commands/sync/SyncProgressManager.h"
#include "engine/draw/Window.h"
#include "player/state/Constants.h"
#include "shop/PayTracking.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/shop/ShopWorld.h"
#include "ui/nls/NLS.h"
#include "ui/services/Reports.h"

TEST_CASE("Each product has its own id, and the bank knows what each of its products gives") {
    CHECK(InAppProducts::productMap.size() == InAppProducts::products.size());
    for (auto* product : InAppProducts::products)
        CHECK_MESSAGE((BankIaps::GetByInAppProductId(product->productId) != nullptr) == product->bank, product->productId);
    CHECK(InAppProducts::zqIo6_5.revenueInUsd == Decimal::Parse("6.5"));
    CHECK(BankIaps::GetByInAppProductId("zensquarry.test")->rewards == std::vector<Reward>{ItemReward::Coins(1)});
    CHECK(BankIaps::packs[2].rewards == std::vector<Reward>{ItemReward::Coins(12'000), ItemReward(ItemId::rainbow, 4),
                                                            ItemReward(ItemId::bomb, 4), ItemReward(ItemId::rocket, 4),
                                                            ItemReward(ItemId::pick, 4)});
}

TEST_CASE("Prices are written as is usual in the player's language") {
    struct {
        Lang lang;
        const char *currency, *price, *title;
    } cases[] = {
        {Lang::en, "EUR", "4.99", "€ 4.99"},
        {Lang::de, "EUR", "4.99", "€ 4,99"},
        {Lang::en, "EUR", "5.00", "€ 5"},
        {Lang::lv, "EUR", "99.5", "€ 99,50"},
        {Lang::en, "RUB", "149.00", "RUB 149"},
        {Lang::ru, "руб.", "99", "99 руб."},
        {Lang::en, "CHF", "5", "CHF 5"},
        {Lang::en, "", "5", "5"},
        {Lang::en, "IDR", "1990000", "IDR 1990000"},
        {Lang::en, "RUB", "148.50", "RUB 149"},
        {Lang::en, "KWD", "1.125", "KWD 1.13"},
        {Lang::en, "KWD", "1.005", "KWD 1.01"}, // half a unit is rounded up
    };
    for (auto& [lang, currency, price, title] : cases) {
        NLS::SetLang(lang);
        CHECK(PriceUtils::Price(currency, Decimal::Parse(price)).title == title);
    }
    NLS::SetLang(Lang::en);
}

TEST_CASE("The game doesn't cover the store's window, even when a popup closes behind it") {
    ShopWorld world;
    Window::Open({"shop", 640, 360});
    Screen::SetFullScreen(true);
    world.Run(1);
    world.pay->BuyProductIdAsync(InAppProducts::zqPiggyFor3, "piggy");
    world.pay->MaybeRestoreFullscreen(); // popups call this when they close
    CHECK_FALSE(Screen::IsFullScreen());
    world.Run(1.5f);
    CHECK(Screen::IsFullScreen());
    Screen::SetFullScreen(false);
    world.pay->MaybeRestoreFullscreen();
    CHECK_FALSE(Screen::IsFullScreen()); // the player has left the full screen in the meantime
}

TEST_CASE("If the store's own code fails as it opens, the game goes on, and the next purchase opens it again") {
    struct Failing : ScriptedStore {
        Failing() : ScriptedStore(StoreScript::Read(R"({"purchases": ["1 deliver"]})", "test.json")) {}
        void Open(const std::vector<const InAppProduct*>& products, StoreListener& listener) override {
            if (isBroken) throw InvalidOperationError("no account");
            ScriptedStore::Open(products, listener);
        }
        bool isBroken = true;
    };
    ShopWorld world;
    auto made = std::make_unique<Failing>();
    Failing& store = *made;
    PayControllerImpl pay(world.app, std::make_unique<EnginePayService>(std::move(made)));
    pay.TryInitialize(); // the town does this before it appears
    pay.BuyProductIdAsync(InAppProducts::zqCoinsFor1, "BankPopup");
    CHECK_FALSE(pay.IsBuying());
    CHECK(world.TakeErrors() == Lines(2, "EnginePayService: Cannot initialize: no account"));
    store.isBroken = false;
    pay.BuyProductIdAsync(InAppProducts::zqCoinsFor1, "BankPopup");
    world.Run(3);
    CHECK(world.Coins() == 1000);
}

TEST_CASE("In a social network the prices come from the game server, which is asked again after a failure") {
    struct Network : CommonPayService {
        using CommonPayService::CommonPayService;
        std::string Describe() const override { return "a network"; }
        void BuyProductIdAsync(const std::string& productId, int) override { pc->ProcessPurchase({.inAppProductId = productId}); }
    };
    ShopWorld world;
    FakeWeb web;
    web.On("GET https://game/ok-prices", FakeWeb::Lost());
    web.On("GET https://game/ok-prices", {.body = R"({"items": [{"id": "zensquarry.coins_for_1", "priceCurrency": "OK", "priceValue": "15"},
                                  {"id": "zensquarry.so_2", "priceTitle": "Fifty", "priceCurrency": "OK", "priceValue": "50"},
                                  {"id": "zensquarry.so_4", "priceTitle": "", "priceCurrency": "OK", "priceValue": "70"},
                                  {"id": "zensquarry.so_5", "priceCurrency": "OK"},
                                  {"id": "zensquarry.so_6", "priceTitle": "0 OK", "priceCurrency": "OK", "priceValue": "0.00"}]})"});
    HttpClient http(world.player.folder.Text());
    SyncProgressManager sync(world.player.platform, world.player.folder.Text(), world.player.save, http);
    sync.syncService.Init("https://game", {});
    world.app.sync = &sync;
    world.player.platform.platform = "ok";
    PayControllerImpl pay(world.app, std::make_unique<Network>(world.app));
    pay.TryInitialize();
    world.Run(1);
    CHECK_FALSE(pay.IsInitialized());
    pay.BuyProductIdAsync(InAppProducts::zqCoinsFor1, "BankPopup");
    bool isFree = false; // true once the bank can be used again
    pay.onPayWindowClosed.Add([&] { isFree = !pay.IsBuying(); });
    world.Run(1);
    CHECK(world.Coins() == 1000);
    CHECK(isFree);
    pay.BuyProductIdAsync(InAppProducts::zqCoinsFor1, "BankPopup");
    CHECK(world.Coins() == 2000);
    CHECK(pay.GetPrice("zensquarry.coins_for_1")->title == "15 OK");
    CHECK(pay.GetPrice("zensquarry.so_2")->title == "Fifty");
    CHECK(pay.GetPrice("zensquarry.so_4")->title == "70 OK");
    for (const char* unpriced : {"zensquarry.so_3", "zensquarry.so_5", "zensquarry.so_6"}) CHECK_FALSE(pay.GetPrice(unpriced));
}

TEST_CASE("A mistake in a store script is reported with its position") {
    struct {
        const char *text, *message;
    } cases[] = {
        {"{\n  \"purchases\": [\"1 deliver\", \"soon deliver\"]\n}", "store.json:2:30: \"soon deliver\" is not an answer of the store"},
        {"{\"purchases\": [\"1 fail Tired\"]}", "store.json:1:16: \"Tired\" is not a reason for a failure"},
        {"{\"purchases\": []}", "store.json:1:1: \"purchases\" is missing"},
        {"{\"prices\": {\"coins_for_2\": 1}, \"purchases\": [\"never\"]}", "store.json:1:28: there is no product \"coins_for_2\""},
        {"{\"price\": 1}", "store.json:1:11: unknown key \"price\""},
        {"{\"purchases\" [", "store.json:1:14: "},
    };
    for (auto& [text, message] : cases) {
        std::string said;
        try {
            StoreScript::Read(text, "store.json");
        } catch (const std::exception& error) {
            said = error.what();
        }
        CHECK(said.substr(0, std::string_view(message).size()) == message);
    }
}

// ---- from the tap to the goods

TEST_CASE("A product chosen before the store opens is bought when it opens, but only the last one chosen") {
    ShopWorld world;
    world.pay->BuyProductIdAsync(InAppProducts::zqCoinsFor1, "BankPopup");
    world.pay->BuyProductIdAsync(InAppProducts::zqPackFor8, "NoLivesPopup");
    CHECK(world.TakeEvents() == Lines{"coins_for_1 Replaced"});
    CHECK_FALSE(world.pay->GetPrice("zensquarry.pack_for_8"));
    world.Run(2);
    CHECK(world.Coins() == 5500);
    CHECK(world.TakeEvents() == Lines{"closed"});
    CHECK(world.pay->GetPrice("zensquarry.pack_for_8")->title == "$ 7.99");
}

TEST_CASE("While a purchase is running, a second tap does nothing and another product is refused") {
    ShopWorld world(R"({"ready": 0, "purchases": ["1 deliver"]})");
    world.Run(0.1f);
    world.pay->BuyProductIdAsync(InAppProducts::zqCoinsFor1, "a");
    world.pay->BuyProductIdAsync(InAppProducts::zqCoinsFor1, "b");
    CHECK(world.TakeEvents().empty());
    world.pay->BuyProductIdAsync(InAppProducts::zqSo1, "c");
    CHECK(world.TakeEvents() == Lines{"so_1 ExistingPurchasePending"}); // no "closed": the first purchase continues
    world.Run(1.2f);
    CHECK(world.Coins() == 1000);
    CHECK(world.TakeEvents() == Lines{"closed"});
}

TEST_CASE("However the store answers, paid goods arrive exactly once") {
    struct {
        const char* purchase;
        int coinsSoon, coinsLater, coinsAfterRestart;
        Lines heard;
    } cases[] = {
        {"1 deliver", 1000, 1000, 1000, {"closed"}},
        {"1 fail Cancelled", 0, 0, 0, {"closed", "coins_for_1 Cancelled"}},
        {"1 fail Unknown, 40 deliver", 0, 1000, 1000, {"closed", "coins_for_1 Unknown"}},
        {"1 deliver, 2 deliver", 1000, 1000, 1000, {"closed"}},
        {"1 fail Unknown, restart deliver", 0, 0, 1000, {"closed", "coins_for_1 Unknown"}},
        {"never", 0, 0, 0, {"closed"}}, // the game stops waiting after a minute
        {"90 deliver", 0, 1000, 1000, {"closed"}},
    };
    for (auto& [purchase, soon, later, afterRestart, heard] : cases) {
        CAPTURE(purchase);
        const std::string script = fmt::format(R"({{"purchases": ["{}"]}})", purchase);
        ShopWorld world(script);
        world.Run(1);
        world.pay->BuyProductIdAsync(InAppProducts::zqCoinsFor1, "a");
        world.Run(3);
        CHECK(world.Coins() == soon);
        world.Run(100);
        CHECK(world.Coins() == later);
        CHECK(world.TakeEvents() == heard);
        for (int starts = 0; starts < 2; ++starts) {
            world.OpenStore(script);
            world.Run(2);
            CHECK(world.Coins() == afterRestart);
        }
        for (auto& payment : PaymentLog::Read().payments) CHECK(payment.confirmed);
    }
}

TEST_CASE("A late delivery doesn't close the window of another purchase, and keeps its own cause") {
    ShopWorld world(R"({"purchases": ["1 fail Unknown, 5 deliver", "10 deliver"]})");
    world.Run(1);
    world.pay->BuyProductIdAsync(InAppProducts::zqSo1, "first");
    world.Run(2);
    world.TakeEvents();
    world.pay->BuyProductIdAsync(InAppProducts::zqIo2, "second");
    world.Run(5);
    CHECK(world.player.player().inAppProducts.delayed.at(0).uiContext == "first");
    CHECK(world.TakeEvents().empty());
    world.Run(6);
    // The second purchase belongs to a personal offer. Its goods wait for that offer's screen, but the offer no longer exists.
    CHECK(world.player.player().inAppProducts.delayed.at(1).uiContext == "second");
    CHECK(world.TakeEvents() == Lines{"closed"});
}

TEST_CASE("A purchase waits for its own answer, not for a late one to an earlier purchase of the same product") {
    ShopWorld world(R"({"purchases": ["1 fail Unknown, 5 deliver", "10 deliver"]})");
    world.Run(1);
    world.pay->BuyProductIdAsync(InAppProducts::zqCoinsFor1, "a");
    world.Run(2);
    CHECK(world.TakeEvents() == Lines{"closed", "coins_for_1 Unknown"});
    world.pay->BuyProductIdAsync(InAppProducts::zqCoinsFor1, "a");
    world.Run(5);
    CHECK(world.Coins() == 1000);
    CHECK(world.TakeEvents().empty());
    world.Run(6);
    CHECK(world.Coins() == 2000);
    CHECK(world.TakeEvents() == Lines{"closed"});
}

TEST_CASE("The store gets its confirmation only after the goods are saved on the disk") {
    ShopWorld world;
    const std::string path = world.player.folder.Text() + "/" + Constants::PlayerProgressFileName;
    world.Run(1);
    std::filesystem::create_directories(path + "/in-the-way");
    world.pay->BuyProductIdAsync(InAppProducts::zqPackFor8, "a");
    world.Run(2);
    CHECK(world.Coins() == 5500);
    CHECK_FALSE(PaymentLog::Read().payments.at(0).confirmed);
    // The game was killed, so the next start loads the player from before the purchase.
    world.player.Load(DeserializePlayer(world.player.platform, R"({"userId":"u1","language":"en"})"));
    world.OpenStore(R"({"purchases": ["never"]})");
    world.Run(2);
    CHECK(world.Coins() == 5500);
    CHECK_FALSE(PaymentLog::Read().payments.at(0).confirmed);
    std::filesystem::remove_all(path);
    world.Run(6); // saving is retried automatically
    CHECK(world.Coins() == 5500);
    CHECK(PaymentLog::Read().payments.at(0).confirmed);
    CHECK(world.TakeErrors().size() >= 1);
}

TEST_CASE("A store that failed to open is tried again by the next popup, and nothing waits for it") {
    ShopWorld world(R"({"fails": "Unavailable", "purchases": ["1 deliver"]})");
    world.pay->BuyProductIdAsync(InAppProducts::zqSo1, "a");
    world.Run(1);
    CHECK(world.TakeEvents() == Lines{"so_1 Unavailable", "closed"});
    world.pay->TryInitialize();
    world.Run(1);
    CHECK(world.TakeEvents() == Lines{"closed"});
}

TEST_CASE("A payment for a product of a later version stays unconfirmed at the store") {
    ShopWorld world;
    PaymentLog{1, {{"t1", "zensquarry.so_99"}, {"t2", "zensquarry.coins_for_1"}}}.Write();
    for (int starts = 0; starts < 2; ++starts) {
        world.OpenStore(R"({"purchases": ["1 deliver"]})");
        world.Run(2);
        const Lines errors = world.TakeErrors();
        REQUIRE(errors.size() == 1);
        CHECK(errors[0] == Containing("ProcessPurchase fail, productId: zensquarry.so_99"));
    }
    CHECK(world.Coins() == 1000);
    CHECK_FALSE(PaymentLog::Read().payments.at(0).confirmed);
    CHECK(PaymentLog::Read().payments.at(1).confirmed);
}

// ---- reports about payments

TEST_CASE("Payments with a receipt are tracked, in dollars if the store has no comparable price") {
    struct Stats : StatsModule {
        Lines told;
        void OnInAppPurchaseConfirmed(const SimpleProduct& sp) override {
            told.push_back("confirmed " + (sp.localizedPrice ? sp.localizedPrice->ToString() : "-") + " " +
                           sp.isoCurrencyCode.value_or("-"));
        }
        void LogInAppPurchase(float amount, const std::string& currency) override {
            told.push_back(fmt::format("network {:.2f} {}", amount, currency));
        }
        void SendAttributionEvent(const std::string& event, const std::map<std::string, std::string>& values) override {
            told.push_back(event);
            for (auto& [name, value] : values) told.back() += " " + name + "=" + value;
        }
    } stats;
    ShopWorld world;
    world.app.Register<StatsModule>(stats);
    world.app.services.erase(typeid(PayTrackingService)); // removes the shop's own service
    PayTrackingService tracking(world.app);
    SimpleProduct sp{.inAppProductId = "zensquarry.pack_for_8",
                     .isoCurrencyCode = "EUR",
                     .localizedPrice = Decimal::Parse("8.49"),
                     .productReceipt = "r",
                     .receiptId = "t"};
    world.player.commands.ExecuteOrFail(InAppPurchaseCommand{sp});
    CHECK(std::exchange(stats.told, {}) ==
          Lines{"confirmed 8.49 EUR", "network 8.49 EUR",
                "af_purchase af_content_id=zensquarry.pack_for_8 af_currency=EUR af_quantity=1 af_receipt_id=t af_revenue=8.49"});
    world.player.platform.isWsa = true;
    tracking.TrackStorePurchase(sp);
    CHECK(std::exchange(stats.told, {}).at(0) == "confirmed 7.99 USD");
    sp.localizedPrice.reset();
    world.player.platform.isWsa = false;
    tracking.TrackStorePurchase(sp);
    CHECK(stats.told ==
          Lines{"confirmed - EUR", "af_purchase af_content_id=zensquarry.pack_for_8 af_currency=EUR af_quantity=1 af_receipt_id=t"});
}
