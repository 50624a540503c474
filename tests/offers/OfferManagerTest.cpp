#include "offers/OfferManager.h"
#include "commands/families/Adm.h"
#include "engine/draw/Screen.h"
#include "events/core/BundleEventCtl.h"
#include "events/core/EventActivation.h"
#include "offers/DuvadeOfferPopup.h"
#include "offers/Piggy.h"
#include "offers/SegmentOfferPopup.h"
#include "offers/StepPopups.h"
#include "shop/BankPopup.h"
#include "tests/offers/OffersWorld.h"
#include "ui/nls/NLS.h"
#include "ui/rewards/RewardCounters.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/widgets/Panes.h"

Feature OffersFeature();

namespace {

// Registers the whole offers feature, as in the game.
struct FeatureWorld : OffersWorld {
    FeatureWorld() {
        OffersFeature().addComponents();
        OffersFeature().registerServices(app);
    }
    void FillPig(int coins) {
        player.commands.ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) { player.piggyBank.coins = coins; }});
    }
    OfferManager& manager() { return OfferManager::Of(app); }
    Lines ItemReports() {
        Lines reports = player.TakeLog();
        std::erase_if(reports, [](auto& line) { return !line.starts_with("items "); });
        return reports;
    }
};

}

TEST_CASE("Each offer reports its goods once: a personal offer when it is paid, others when they are handed over") {
    for (bool isPersonal : {true, false}) {
        CAPTURE(isPersonal);
        FeatureWorld world;
        const InAppProduct& product = isPersonal ? InAppProducts::zqIo1 : InAppProducts::zqSo1;
        const OfferPlace place = isPersonal ? OfferPlace{.kind = OfferKind::personal, .offerId = "basket", .bundleId = "3300"}
                                            : OfferPlace{.kind = OfferKind::house, .eventId = houseId, .index = 1};
        world.manager().Buy(product, {.place = place, .goods = {ItemReward::Coins(1100)}}, "a popup");
        world.Run(2);
        CHECK(world.ItemReports().size() == (isPersonal ? 1 : 0));
        const auto owed = world.manager().owed.All();
        REQUIRE(owed.size() == 1);
        CHECK(world.manager().owed.CompletePurchase(owed[0]));
        CHECK(world.ItemReports().size() == (isPersonal ? 0 : 1));
    }
}

TEST_CASE("A purchase without a recorded click waits in the town until the game knows what is for sale") {
    FeatureWorld world;
    for (int step : {0, 1, 2})
        CHECK(world.manager().owed.TakeGift({.kind = OfferKind::gemFever, .eventId = feverId, .index = step}, {ItemReward::Coins(1)}));
    world.Deliver(InAppProducts::zqGemFevRiv3.productId, "a", "gemFever");
    auto events = std::exchange(world.player.events, std::nullopt); // the events file is still on its way
    CHECK_FALSE(world.manager().MaybeDeliverOwed());
    SUBCASE("the file arrives") {
        world.player.events = std::move(events);
        CHECK_FALSE(world.manager().MaybeDeliverOwed()); // the event's button may still appear and deliver the goods
        CHECK(world.manager().FindOwed(OfferKind::gemFever, feverId));
    }
    SUBCASE("the file never arrives") {
        world.player.Pass(11);
        CHECK(world.manager().MaybeDeliverOwed());
    }
}

TEST_CASE("During a sale in the social network vk, the house and its windows have badges, but only in that network") {
    for (bool isVk : {false, true}) {
        FeatureWorld world;
        world.player.platform.isVk = isVk;
        BundleEventMeta meta = *std::ranges::find(*world.player.events, houseId, &BundleEventMeta::id);
        meta.segmentOffer->vkSale = true;
        auto& popup = Templates::Create<SegmentOfferPopup>().Init(world.app, meta, meta.segmentOffer->rows.front());
        CHECK(popup.saleVkBadge->IsActive() == isVk);
        for (auto* window : popup.pack3->GetAllInChildren<SegmentOfferHouseWindow>()) CHECK(window->saleVkBadge->IsActive() == isVk);
        World::Clear();
    }
}

TEST_CASE("Coins that arrive while no shop is open are shown in the town, once") {
    FeatureWorld world;
    for (const InAppProduct* product : {&InAppProducts::zqCoinsFor1, &InAppProducts::zqPiggyFor3}) {
        CAPTURE(product->productId);
        world.FillPig(3600);
        CHECK_FALSE(world.manager().MaybeDeliverOwed());
        world.Deliver(product->productId, product->productId);
        CHECK(world.manager().MaybeDeliverOwed());
        CHECK_FALSE(world.manager().MaybeDeliverOwed());
    }
    auto& bank = Templates::Create<BankPopup>().Init(world.app, nullptr);
    world.Deliver(InAppProducts::zqCoinsFor1.productId, "b");
    CHECK_FALSE(world.manager().MaybeDeliverOwed()); // the open bank shows these coins itself
    bank.object->Destroy();
    World::Clear();
}

// A town with the events' buttons, and a house whose offer a test can change, as a newer events file would.
struct HouseWorld : FeatureWorld {
    static SceneObject& MakeTown() {
        ComponentTypes::Add<BundleEventCtl>();
        return SceneObject::New("Town");
    }
    void EnterTown() {
        auto newPane = [&]() -> EventButtonsPane& {
            return Templates::Load("EventButtonsPane").Copy(town.transform).Need<EventButtonsPane>();
        };
        EventButtonsPane &left = newPane(), &right = newPane();
        hub.Init(app, tasks, left, right, false);
    }
    SegmentOfferRow& Row() { return std::ranges::find(*player.events, houseId, &BundleEventMeta::id)->segmentOffer->rows.front(); }
    SceneObject& town = MakeTown();
    UITaskManager tasks{*town.transform};
    BundleEventCtl& hub = town.Add<BundleEventCtl>();
};

TEST_CASE("The house sells what its offer contains now, not what it contained when the town opened") {
    HouseWorld world;
    world.EnterTown();
    world.Row().products.pop_back();
    World::FindFirst<SegmentOfferEventBtn>()->onClick();
    world.Run(1);
    auto* popup = World::FindFirst<SegmentOfferPopup>();
    CHECK(popup->pack2->IsActive());
    CHECK_FALSE(popup->pack3->IsActive());
    Lines prices;
    for (auto* window : popup->pack2->GetAllInChildren<SegmentOfferHouseWindow>()) prices.push_back(window->buyBtn->Text());
    CHECK(prices == Lines{"Free", "$ 1.19"});
    World::Clear();
}

TEST_CASE("If the house now has only the windows that the player has opened, its gift box opens with it") {
    HouseWorld world;
    world.EnterTown();
    for (int window : {0, 1})
        world.manager().owed.TakeGift({.kind = OfferKind::house, .eventId = houseId, .index = window}, {ItemReward(ItemId::hand, 1)},
                                      "zero");
    world.Row().products.pop_back();
    World::FindFirst<SegmentOfferEventBtn>()->onClick();
    world.Run(2);
    CHECK(world.player.player().items.GetAmount(ItemId::rainbow) == 9);
    World::Clear();
}

TEST_CASE("The current step of gem fever and gem river says what it costs") {
    for (auto [taken, price] : {std::pair(0, "Free"), {3, "$ 2.99"}})
        for (auto [id, kind] : {std::pair(feverId, OfferKind::gemFever), {riverId, OfferKind::gemRiver}}) {
            HouseWorld world;
            for (int step = 0; step < taken; ++step)
                world.manager().owed.TakeGift({.kind = kind, .eventId = id, .index = step}, {ItemReward::Coins(1)});
            world.EnterTown();
            for (auto* button : World::FindAll<StepOfferBtn>())
                if (button->Meta().id == id) button->onClick();
            world.Run(3);
            Lines prices;
            for (auto* tab : World::FindAll<StepTab>())
                if (tab->buyBtn->object->IsActive()) prices.push_back(tab->buyBtn->Text());
            CHECK(prices == Lines{price});
            World::Clear();
        }
}

TEST_CASE("If a newer events file offers the house only to other players, it leaves the town and its popup doesn't open") {
    HouseWorld world;
    world.EnterTown();
    world.Row().payer = SegmentOfferPayer::payer;
    UIEventManager::OnEvent(BundleEventsReadEvent());
    world.Run(0.1f);
    CHECK_FALSE(World::FindFirst<SegmentOfferEventBtn>());
    CHECK_FALSE(world.hub.MaybeShowNextPopupTask());
    World::Clear();
}

TEST_CASE("The next house appears as soon as the previous one's button has disappeared") {
    HouseWorld world;
    world.EnterTown();
    const int nextId = houseId + 1;
    BundleEventMeta& meta = *std::ranges::find(*world.player.events, houseId, &BundleEventMeta::id);
    meta.id = nextId; // as if a newer events file contained another house
    world.player.commandsOld.Execute(ActivateBundleEventCommand{meta});
    EventActivation::ActivateAllBundleEvents(world.app);
    UIEventManager::OnEvent(BundleEventsReadEvent());
    world.Run(0.1f);
    EventActivation::ActivateAllBundleEvents(world.app);
    auto* button = World::FindFirst<SegmentOfferEventBtn>();
    REQUIRE(button);
    CHECK(button->Meta().id == nextId);
    World::Clear();
}

TEST_CASE("After a finished chain the next one gets its button, and so does the same one if it is restarted") {
    for (int id : {feverId + 90, feverId}) {
        CAPTURE(id);
        HouseWorld world;
        world.player.commands.ExecuteOrFail(
            AdmEventStateCommand{feverId, [](Player&, EventState& state) { state.gemFever.currentLevel = 99; }});
        world.EnterTown();
        world.Run(0.1f);
        auto isThere = [](int id) {
            return std::ranges::any_of(World::FindAll<EventBtn>(), [=](auto* button) { return button->Meta().id == id; });
        };
        CHECK_FALSE(isThere(feverId));
        if (id == feverId) {
            world.player.commands.ExecuteOrFail(AdmRemoveBundleEventCommand{id});
            world.player.commandsOld.Execute(ActivateBundleEventCommand{*world.player.game.events.GetBundleEventMeta(id)});
        } else {
            TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromDays(4));
            world.Begin(id, EvtType::gemFever);
        }
        world.Run(1.1f); // buttons in the town are updated once a second
        EventActivation::ActivateAllBundleEvents(world.app);
        CHECK(isThere(id));
        World::Clear();
    }
}

TEST_CASE("A house that had to wait for the player's profile follows the newest events file") {
    struct : UserAnalyticsManager {
        void GetDataOnReady(const Referable*, std::function<void(const UserAnalyticsDto&)> callback) override {
            ready = std::move(callback);
        }
        std::function<void(const UserAnalyticsDto&)> ready;
    } waiting;
    HouseWorld world;
    world.Row().payer = SegmentOfferPayer::payer;
    world.app.Register<UserAnalyticsManager>(waiting);
    world.EnterTown();
    world.Row().payer = SegmentOfferPayer::zero;
    world.app.Register<UserAnalyticsManager>(world.spending);
    waiting.ready(world.spending.profile);
    CHECK(World::FindFirst<SegmentOfferEventBtn>());
    World::Clear();
}

TEST_CASE("The counter first adds the goods of the last window, then those of the gift box, which opens in between") {
    FeatureWorld world;
    BundleEventMeta& meta = *std::ranges::find(*world.player.events, houseId, &BundleEventMeta::id);
    SegmentOfferRow& row = meta.segmentOffer->rows.front();
    row.products = {{nullptr, {}, {ItemReward::Coins(40)}}, {nullptr, {}, {ItemReward::Coins(300)}}};
    row.soldOutRewards = {ItemReward::Coins(5000)};
    auto& popup = Templates::Create<SegmentOfferPopup>().Init(world.app, meta, row);
    popup.StartTask();
    world.Run(1);
    const auto windows = popup.pack2->GetAllInChildren<SegmentOfferHouseWindow>();
    Lines counted;
    for (size_t screen = 0; screen < 3; ++screen) {
        if (screen < windows.size()) windows[screen]->buyBtn->Press();
        world.Run(4);
        World::FindFirst<SimpleRewardsScreen>()->okBtn->Press();
        counted.push_back(World::FindFirst<RewardCounter>()->text->Text());
        world.Run(2);
        counted.back() += " to " + World::FindFirst<RewardCounter>()->text->Text() + ", box " + popup.giftBox->State();
        world.Run(2);
    }
    CAPTURE(counted[0] + ", " + counted[1] + ", " + counted[2]);
    CHECK(counted == Lines{"0 to 40, box shut", "40 to 340, box opening", "340 to 5340, box open"});
    popup.closeBtn->Press();
    world.Run(1);
    CHECK_FALSE(World::FindFirst<SegmentOfferPopup>(true));
    World::Clear();
}

TEST_CASE("The next price isn't grey while an offer returns from showing the goods of the last one") {
    FeatureWorld world;
    const BundleEventMeta& house = *std::ranges::find(*world.player.events, houseId, &BundleEventMeta::id);
    world.manager().personal.AddOffer(OffersWorld::Personal());
    auto buy = [&](CommonPopup& popup, size_t first) {
        popup.StartTask();
        world.Run(1);
        const auto prices = popup.object->GetAllInChildren<BtnTextRich>();
        prices.at(first)->Press();
        world.Run(4);
        World::FindFirst<SimpleRewardsScreen>()->okBtn->Press();
        world.Run(0.4f);
        CHECK(popup.root->LocalScale().x != 1); // it is still bouncing in
        CHECK_FALSE(prices.at(first + 1)->TargetImage()->grey);
        World::Clear();
    };
    buy(Templates::Create<SegmentOfferPopup>().Init(world.app, house, house.segmentOffer->rows.front()), 1);
    buy(Templates::Create<DuvadeOfferPopup>().Init(world.app, OffersWorld::Personal()), 0);
}

TEST_CASE("After the house has gone, the town shows the goods of its last window, then those of its gift box") {
    FeatureWorld world;
    for (int window : {0, 1})
        CHECK(
            world.manager().owed.TakeGift({.kind = OfferKind::house, .eventId = houseId, .index = window}, {ItemReward(ItemId::hand, 1)}));
    world.Deliver(InAppProducts::zqSo2.productId, "a");
    world.player.Pass(11);        // after this time, the town no longer waits for the house's button
    for (size_t kinds : {2, 1}) { // first coins and a bomb from the window, then rainbows from the gift box
        REQUIRE(world.manager().MaybeDeliverOwed());
        const auto& cards = World::FindFirst<SimpleRewardsScreen>(true)->rewardContainer;
        CHECK(cards->object->GetAllInChildren<SimpleRewardItem>(true).size() == kinds);
        World::Clear();
    }
    CHECK_FALSE(world.manager().MaybeDeliverOwed());
}

TEST_CASE("A piggy bank is for sale from 3,000 coins on, once its price is known") {
    // `storeOpens` is the time until the store is ready, in seconds.
    for (auto [coins, storeOpens] : {std::pair(2999, 0.5f), {3000, 0.5f}, {2999, 5.0f}, {3000, 5.0f}}) {
        CAPTURE(coins);
        CAPTURE(storeOpens);
        FeatureWorld world;
        world.OpenStore(fmt::format(R"({{"ready": {}, "purchases": ["1 deliver"]}})", storeOpens));
        world.Begin(2, EvtType::piggy);
        world.FillPig(coins);
        auto& popup = Templates::Create<PiggyPopup>().Init(world.app, world.player.events->back());
        popup.StartTask();
        world.Run(1);
        popup.buyBtn->Press();
        CHECK(popup.flyText->IsPlayAnimNow == (coins == 2999));
        world.Run(5);
        CHECK(PaymentLog::Read().asked == (coins == 3000 && storeOpens < 1));
        World::Clear();
    }
}

TEST_CASE("The piggy bank can be bought even if its price has arrived while the player was reading how it works") {
    FeatureWorld world;
    world.OpenStore(R"({"ready": 1, "purchases": ["1 deliver"]})");
    world.Begin(2, EvtType::piggy);
    world.FillPig(3600);
    auto& popup = Templates::Create<PiggyPopup>().Init(world.app, world.player.events->back());
    popup.StartTask();
    world.Run(0.5f);
    popup.infoButton->Press();
    world.Run(1);
    World::FindFirst<PiggyTutorial>()->okBtn->Press();
    world.Run(1);
    CHECK(popup.buyBtn->IsInteractable());
    World::Clear();
}

TEST_CASE("A bundle can be bought even if its price has arrived while the player was taking another one") {
    FeatureWorld world;
    world.OpenStore(R"({"ready": 1, "purchases": ["1 deliver"]})");
    world.manager().personal.AddOffer(OffersWorld::Personal());
    world.Deliver(InAppProducts::zqIo1.productId, "paid-earlier");
    auto& popup = Templates::Create<DuvadeOfferPopup>().Init(world.app, OffersWorld::Personal());
    popup.StartTask();
    world.Run(1.5f);
    World::FindFirst<SimpleRewardsScreen>()->okBtn->Press();
    world.Run(1);
    CHECK(popup.object->GetAllInChildren<DuvadeOfferPopupTile>()[1]->buyBtn->IsInteractable());
    World::Clear();
}

TEST_CASE("The piggy bank's face shows whether it is hungry, for sale or full") {
    FeatureWorld world;
    world.Begin(2, EvtType::piggy);
    auto& pig = *Templates::Create<PiggyPopup>().Init(world.app, world.player.events->back()).pig;
    for (auto [coins, face] : {std::pair(PiggyEvents::minCoinsToBuy - 1, "piggy-face-hungry"),
                               {PiggyEvents::minCoinsToBuy, "piggy-face-ready"},
                               {PiggyEvents::maxCoinsToBuy - 1, "piggy-face-ready"},
                               {PiggyEvents::maxCoinsToBuy, "piggy-face-full"}}) {
        pig.Show(coins);
        CHECK(pig.face->sprite->name == face);
    }
    World::Clear();
}

TEST_CASE("The button of a full piggy bank doesn't look hungry while the mouse is over it") {
    FeatureWorld world;
    world.Begin(2, EvtType::piggy);
    world.FillPig(PiggyEvents::minCoinsToBuy);
    auto& button = Templates::Create<PiggyEventBtn>();
    button.Init(world.app, world.player.events->back());
    PointerEvent mouse;
    button.rootClickable->OnPointerEnter(mouse);
    CHECK(button.rootClickable->TargetImage()->sprite->name == "token-piggy-full");
    World::Clear();
}

TEST_CASE("A piggy bank can't be bought while the store is busy, and is empty once the payment has arrived") {
    FeatureWorld world;
    world.OpenStore(R"({"ready": 0, "purchases": ["4 deliver"]})");
    world.Begin(2, EvtType::piggy);
    world.FillPig(3600);
    for (int time : {1, 2}) {
        auto& popup = Templates::Create<PiggyPopup>().Init(world.app, world.player.events->back());
        popup.StartTask();
        world.Run(1);
        CHECK(popup.buyBtn->IsInteractable() == (time == 1));
        popup.buyBtn->Press();
        world.Run(1);
    }
    world.Run(3);
    auto& open = *World::FindFirst<PiggyPopup>();
    CHECK(open.coinsCountTxt->Text() == EndingWith(" 0"));
    open.buyBtn->Press();
    CHECK(open.flyText->IsPlayAnimNow);
    CHECK(PaymentLog::Read().asked == 1);
    open.closeBtn->Press();
    world.Run(1);
    CHECK_FALSE(World::FindFirst<PiggyPopup>(true));
    World::Clear();
}

TEST_CASE("A piggy bank that is still open after its end hides the timer and the timer's frame") {
    FeatureWorld world;
    world.Begin(2, EvtType::piggy);
    auto& popup = Templates::Create<PiggyPopup>().Init(world.app, world.player.events->back());
    popup.StartTask();
    for (bool isOver : {false, true}) {
        world.Run(1.5f);
        CHECK(popup.timerTxt->Text().empty() == isOver);
        CHECK(popup.timerTxt->transform->Parent()->object->IsActive() == !isOver);
        TestGame::SetNow(world.player.events->back().end);
    }
    World::Clear();
}

TEST_CASE("The coins fly out of a piggy bank when it is opened") {
    FeatureWorld world;
    world.Begin(2, EvtType::piggy);
    world.FillPig(3600);
    auto& pane = Templates::Create<CoinsPane>("CoinsPane");
    pane.Init(world.app, false);
    Templates::Create<PiggyEventBtn>().Init(world.app, world.player.events->back());
    world.Deliver(InAppProducts::zqPiggyFor3.productId, "a");
    CHECK(pane.numberTxt->Text() == "0");
    world.Run(6);
    CHECK(pane.numberTxt->Text() == "3600");
    World::Clear();
}

TEST_CASE("A payment for the piggy bank brings the promised coins, or all coins in it if there are more by then") {
    // In the last case, an earlier payment has emptied the pig before this one arrives.
    struct {
        int inPigNow, paid, left;
    } const cases[] = {{3600, 3600, 0}, {3900, 3900, 0}, {600, 3600, 600}};
    for (auto& [inPigNow, paid, left] : cases) {
        FeatureWorld world;
        world.manager().clicks.Note(
            {InAppProducts::zqPiggyFor3.productId, {.kind = OfferKind::piggy, .eventId = 2}, {ItemReward::Coins(3600)}});
        world.FillPig(inPigNow);
        world.Deliver(InAppProducts::zqPiggyFor3.productId, "a");
        CHECK(world.Coins() == paid);
        CHECK(world.player.player().piggyBank.coins == left);
    }
}

TEST_CASE("A personal offer opens by itself only once, and then waits behind a button in town") {
    HouseWorld world;
    DuvadeOfferDto offer = OffersWorld::Personal();
    offer.expires = ServerTime::GetTimeUnixSeconds() + 3600;
    world.manager().personal.AddOffer(offer);
    auto& offers = world.app.Get<DuvadeModule>();
    offers.InitTownMain(Templates::Load("EventButtonsPane").Copy(world.town.transform).Need<EventButtonsPane>(), world.tasks);
    world.Run(1);
    CHECK_FALSE(World::FindFirst<DuvadeEventBtn>());
    CHECK(offers.CreateOfferPopup("endGame"));
    CHECK_FALSE(offers.CreateOfferPopup("endGame"));
    world.Run(1);
    CHECK(World::FindFirst<DuvadeEventBtn>());
    World::Clear();
}

TEST_CASE("A personal offer shows three bundles side by side, or four larger ones in an upright window, even if it is turned meanwhile") {
    for (size_t bundles : {1, 2, 3, 4, 6}) {
        CAPTURE(bundles);
        FeatureWorld world;
        DuvadeOfferDto offer = OffersWorld::Personal();
        offer.bundles.resize(bundles, offer.bundles.front());
        auto& popup = Templates::Create<DuvadeOfferPopup>().Init(world.app, offer);
        popup.StartTask();
        struct {
            Vec2 window;
            size_t most;
            float width; // the smallest allowed width of a tile, in the game's pixels
        } cases[] = {{{1920, 1080}, 3, 440}, {{1080, 1920}, 4, 640}, {{1920, 1080}, 3, 440}};
        for (auto& [window, most, width] : cases) {
            CAPTURE(window.x);
            Screen::SetDeviceSize(window);
            world.Run(1);
            const Rect view = popup.scrollView->viewport->WorldRect();
            size_t seen = 0;
            for (auto* tile : popup.object->GetAllInChildren<DuvadeOfferPopupTile>()) {
                const Rect place = tile->GetRectTransform().WorldRect();
                CHECK(place.width >= width - 0.5f);
                seen += view.Contains({place.x, place.y}) && view.Contains({place.Right(), place.Top()});
            }
            CHECK(seen == std::min(bundles, most));
            CHECK(popup.scrollView->IsEnabled() == (bundles > most));
        }
    }
}

TEST_CASE("A personal offer is in English if it has no text in the player's language") {
    FeatureWorld world;
    NLS::SetLang(Lang::de);
    DuvadeOfferDto offer;
    ReadJsonText(R"({"offerName":{"en":"A basket","de":null},"description":{"en":"For you","de":7,"fr":"Pour toi"}})", offer);
    auto& popup = Templates::Create<DuvadeOfferPopup>().Init(world.app, offer);
    CHECK(popup.title->Text() == "A basket");
    CHECK(popup.descriptionTxt->Text() == "For you");
    NLS::SetLang(Lang::en);
    World::Clear();
}
