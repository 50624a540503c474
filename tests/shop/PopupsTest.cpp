#include "commands/families/Bonuses.h"
#include "shop/BankPopup.h"
#include "shop/BuyBoostersPopup.h"
#include "shop/LivesPopups.h"
#include "tests/shop/ShopWorld.h"

template<class T> static T& Start(T& popup) {
    popup.StartTask();
    return popup;
}
static Lines Prices(BankPopup& bank) {
    Lines prices;
    for (auto* slot : bank.object->GetAllInChildren<BankIapSlot>()) prices.push_back(slot->price->Text());
    return prices;
}

// Returns the number of coins in each product for sale, from top to bottom. Products side by side share a line.
static Lines Shelves(BankPopup& bank) {
    std::map<int, std::map<float, std::string>> rows;
    for (auto* slot : bank.object->GetAllInChildren<BankIapSlot>())
        rows[-static_cast<int>(slot->transform->Position().y)][slot->transform->Position().x] = slot->rewardsItems[0]->Cost->Text();
    Lines shelves;
    for (auto& [height, row] : rows) {
        shelves.emplace_back();
        for (auto& [x, coins] : row) shelves.back() += (shelves.back().empty() ? "" : " | ") + coins;
    }
    return shelves;
}

TEST_CASE("The bank shows two packs, three heaps of coins and a button to everything else") {
    ShopWorld world;
    auto& bank = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    CHECK(Prices(bank) == Lines(5, "..."));
    auto& first = *bank.object->GetAllInChildren<BankIapSlot>()[0];
    world.Run(0.4f);
    CHECK_FALSE(first.btnBuy->IsInteractable()); // the button is shown, but the price isn't known yet
    world.Run(0.3f);
    CHECK(Prices(bank) == Lines{"$ 2.49", "$ 7.99", "$ 1.19", "$ 5.99", "$ 11.99"});
    CHECK(first.btnBuy->IsInteractable());
    Lines cells;
    for (auto& cell : first.rewardsItems)
        if (cell->object->IsActive()) cells.push_back(cell->Cost->Text());
    CHECK(cells == Lines{"1500", "x1", "x1", "x1"});

    auto* next = bank.object->GetAllInChildren<BankButtonNextSlot>()[0];
    world.Run(0.5f);
    next->btnNext->Press();
    world.Run(0.06f);
    CHECK(bank.storeContent->Children().size() == BankIaps::packs.size() + (BankIaps::coins.size() + 1) / 2); // two coins in a column
    CHECK(Prices(bank).size() == BankIaps::packs.size() + BankIaps::coins.size());
    CHECK(bank.object->GetAllInChildren<BankButtonNextSlot>().empty());
    world.Run(1.5f);
    const float before = bank.storeContent->Position().x;
    Pointer::Down({1000, 500});
    world.Frame();
    for (float x = 1000; x > 400; x -= 100) {
        Pointer::Move({x, 500});
        world.Frame();
    }
    Pointer::Up({400, 500});
    world.Frame();
    CHECK(bank.storeContent->Position().x < before - 300);
    CHECK(PaymentLog::Read().asked == 0); // dragging buys nothing
    const float dragged = bank.storeContent->Position().x;
    Pointer::Scroll({900, 500}, {0, 2}); // scrolls back to the beginning
    world.Run(0.3f);
    CHECK(bank.storeContent->Position().x > dragged);
    bank.closeBtn->Press();
    world.Run(1);
    CHECK_FALSE(World::FindFirst<BankPopup>());
}

TEST_CASE("An upright bank shows two products in each row, and rearranges them when the window is turned") {
    ShopWorld world;
    Screen::SetDeviceSize({1080, 1920});
    auto& bank = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    world.Run(1.5f);
    auto places = [&] {
        std::vector<Rect> all;
        for (auto* slot : bank.object->GetAllInChildren<BankIapSlot>()) all.push_back(slot->GetRectTransform().WorldRect());
        return all;
    };
    const Rect window = bank.storeContent->Parent()->GetRectTransform().WorldRect();
    CHECK(bank.root->WorldRect().width > 0.8f * Screen::Size().x);
    for (const Rect& place : places()) CHECK((place.y >= window.y && place.Right() <= window.Right()));
    CHECK(Shelves(bank) == Lines{"1500 | 5500", "1000 | 5500", "12 000"});

    bank.object->GetAllInChildren<BankButtonNextSlot>()[0]->btnNext->Press();
    world.Run(1.5f);
    CHECK(Shelves(bank).size() == (BankIaps::packs.size() + 1) / 2 + (BankIaps::coins.size() + 1) / 2);
    Screen::SetDeviceSize({1920, 1080});
    world.Run(1.5f);
    for (size_t i = 1; i < BankIaps::packs.size(); ++i) CHECK(places().at(i).x > places().at(i - 1).Right());
}

TEST_CASE("The bank can be closed while its products are still appearing") {
    ShopWorld world;
    auto& bank = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    world.Run(1.5f);
    bank.object->GetAllInChildren<BankButtonNextSlot>()[0]->btnNext->Press();
    bank.closeBtn->Press(); // at the same moment, with a second finger
    world.Run(0.4f);
    for (Transform* slot : bank.storeContent->Children()) CHECK(slot->LocalScale().x == 0);
    world.Run(0.6f);
    CHECK_FALSE(World::FindFirst<BankPopup>());
}

TEST_CASE("On a slow device, the bank's buttons can be pressed as soon as on a fast one") {
    ShopWorld world;
    auto& bank = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    for (int frame = 0; frame < 12; ++frame) world.Frame(0.1f);
    CHECK(bank.object->GetAllInChildren<BankButtonNextSlot>()[0]->btnNext->IsInteractable()); // the last one to appear
}

TEST_CASE("During a purchase the bank shows a loading ring, and then the coins fly to the counter") {
    ShopWorld world(R"({"purchases": ["1 deliver", "1 fail Cancelled"]})");
    auto& bank = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    world.Run(1);
    auto buy = [&] { bank.object->GetAllInChildren<BankIapSlot>()[1]->btnBuy->Press(); };
    buy();
    CHECK(bank.loading->IsActive());
    CHECK(bank.closeBtn->IsInteractable());
    world.Run(1.05f);
    CHECK_FALSE(bank.loading->IsActive());
    CHECK(world.Coins() == 5500);
    CHECK(bank.coinsPane->numberTxt->Text() == "0"); // the coins are still flying
    world.Run(4);
    CHECK(bank.coinsPane->numberTxt->Text() == "5500");
    buy();
    world.Run(1.05f);
    CHECK_FALSE(bank.loading->IsActive());
    CHECK(world.Coins() == 5500);
    for (int taps = 1; taps <= 5; ++taps) { // the fifth tap asks for a test product, which this store doesn't sell
        PointerEvent tap;
        bank.coinsIcon->OnPointerClick(tap);
        CHECK(world.TakeErrors().size() == (taps == 5 ? 1 : 0));
    }
    CHECK_FALSE(world.pay->IsBuying()); // the next purchase can begin immediately
}

TEST_CASE("A bank that is reopened during a slow payment still waits for it") {
    ShopWorld world(R"({"purchases": ["12 deliver"]})");
    auto& first = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    world.Run(1);
    CHECK_FALSE(first.loading->IsActive());
    first.object->GetAllInChildren<BankIapSlot>()[1]->btnBuy->Press();
    first.closeBtn->Press();
    world.Run(2);
    auto& second = Start(*BankPopup::MaybeOpen(world.app, nullptr));
    world.Run(5);
    CHECK(second.loading->IsActive());
    world.Run(6);
    CHECK_FALSE(second.loading->IsActive());
    CHECK(world.Coins() == 5500);
}

static const std::string noLives = fmt::format(R"(,"lives":{{"livesRefillTimeEnd":{}}})", TestGame::startSeconds + 5 * 1800 - 60);

TEST_CASE("Without lives and coins the player is led to the bank, returns after a purchase, and can then buy new lives") {
    ShopWorld world(R"({"purchases": ["1 deliver"]})", noLives);
    auto& popup = Start(static_cast<NoLivesPopup&>(*world.app.Get<LivesPopups>().CreateNoLives(world.app)));
    world.Run(0.5f);
    CHECK(popup.timeToNextTxt->Text() == "Next life in 29:00");
    CHECK(popup.priceTxt->Text() == "250");
    popup.replenishBtn->Press();
    world.Run(1.5f);
    auto* bank = World::FindFirst<BankPopup>();
    REQUIRE(bank);
    CHECK_FALSE(popup.object->IsActive());
    bank->object->GetAllInChildren<BankIapSlot>()[2]->btnBuy->Press();
    world.Run(2.5f);
    CHECK_FALSE(World::FindFirst<BankPopup>());
    CHECK(popup.object->IsActive());
    popup.replenishBtn->Press();
    popup.replenishBtn->Press(); // an impatient double tap pays only once
    world.Run(0.5f);
    CHECK(world.Coins() == 750);
    CHECK(world.app.playerProxy.GetActiveTownLivesContext().GetCurrentLives() == 5);
    CHECK_FALSE(World::FindFirst<NoLivesPopup>());
}

TEST_CASE("Popups about lives close by themselves when their countdown is over") {
    ShopWorld world("{\"purchases\": [\"never\"]}", noLives);
    Start(static_cast<NoLivesPopup&>(*world.app.Get<LivesPopups>().CreateNoLives(world.app)));
    world.Run(1);
    CHECK(World::FindFirst<NoLivesPopup>());
    TestGame::SetNow(DateTime::FromUnixSeconds(TestGame::startSeconds + 1900));
    world.Run(1.5f);
    CHECK_FALSE(World::FindFirst<NoLivesPopup>());

    auto& some = Start(static_cast<CommonLivesPopup&>(*world.app.Get<LivesPopups>().CreateCommonLives(world.app)));
    world.Run(0.5f);
    CHECK(some.livesCountTxt->Text() == "1");
    TestGame::SetNow(DateTime::FromUnixSeconds(TestGame::startSeconds + 9000));
    world.Run(1.5f);
    CHECK_FALSE(World::FindFirst<CommonLivesPopup>());

    world.player.commands.ExecuteOrFail(TransferRewardsCommand({UnlimitedLivesReward(60)}, StatRewardType::dailyBonus));
    Start(static_cast<MaxLivesPopup&>(*world.app.Get<LivesPopups>().CreateMaxLives(world.app)));
    world.Run(1.5f);
    CHECK(World::FindFirst<MaxLivesPopup>());
    TestGame::SetNow(DateTime::FromUnixSeconds(TestGame::startSeconds + 9100));
    world.Run(1.5f);
    CHECK_FALSE(World::FindFirst<MaxLivesPopup>());
    Start(static_cast<MaxLivesPopup&>(*world.app.Get<LivesPopups>().CreateMaxLives(world.app)));
    world.Run(1.5f);
    CHECK(World::FindFirst<MaxLivesPopup>()); // five lives have no countdown
}

TEST_CASE("Popups about lives and boosters can be closed by each of their buttons, and by a tap beside them") {
    ShopWorld world("{\"purchases\": [\"never\"]}", noLives);
    auto check = [&](auto open, auto... buttons) {
        auto closes = [&](auto button) {
            auto& popup = Start(open());
            world.Run(0.6f);
            (popup.*button)->Press();
            world.Run(0.6f);
            return World::FindAll<CommonPopup>().empty();
        };
        CHECK((closes(buttons) && ...));
    };
    check([&]() -> auto& { return Templates::Create<NoLivesPopup>().Init(world.app, nullptr); }, &NoLivesPopup::closeBtn,
          &NoLivesPopup::blackVeil);
    check([&]() -> auto& { return Templates::Create<CommonLivesPopup>().Init(world.app, nullptr); }, &CommonLivesPopup::okBtn);
    check([&]() -> auto& { return Templates::Create<MaxLivesPopup>().Init(world.app, nullptr); }, &MaxLivesPopup::okBtn);
    check(
        [&]() -> auto& {
            return Templates::Create<BuyBoostersPopup>().Init(world.app, ItemId::rocket, "rocketShopOffer",
                                                              "popup.addbooster.rocket.description");
        },
        &BuyBoostersPopup::closeBtn, &BuyBoostersPopup::blackVeil);
}

TEST_CASE("A booster costs coins, and without enough of them its popup stays open") {
    struct {
        int coins;
        bool isBought;
    } cases[] = {{100, true}, {99, false}};
    for (auto& [coins, isBought] : cases) {
        ShopWorld world("{\"purchases\": [\"never\"]}", fmt::format(R"(,"items":[{{"id":"coin","count":{}}}])", coins));
        if (!isBought) world.app.Register<PayController>(std::make_shared<PayController>()); // a pay controller without a store
        auto& popup = Start(static_cast<BuyBoostersPopup&>(
            *world.app.Get<Shop>().CreateBuyBoosters(world.app, ItemId::rocket, "rocketShopOffer", "popup.addbooster.rocket.description")));
        world.Run(0.5f);
        CHECK(popup.amountTxt->Text() == "+3");
        CHECK(popup.price->Text() == "100");
        popup.buyBtn->Press();
        world.Run(0.1f);
        if (!isBought) CHECK(popup.coinsPane->transform->LocalScale().x > 1.05f); // the counter pulses: too few coins
        world.Run(0.5f);
        CHECK((World::FindFirst<BuyBoostersPopup>() == nullptr) == isBought);
        CHECK(world.player.player().items.GetAmount(ItemId::rocket) == (isBought ? 3 : 0));
    }
}
