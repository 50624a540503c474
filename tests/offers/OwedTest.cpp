#include <fcntl.h>
#include <unistd.h>
#include "commands/families/Adm.h"
#include "engine/SplitMix.h"
#include "foundation/EvtType.h"
#include "tests/offers/OffersWorld.h"

// These tests save thousands of times, and none of them is about a power cut, so they don't wait for the disk. Renaming a file to the
// name of an existing one makes the disk wait, too, so the existing one is deleted first.
extern "C" int fsync(int) { return 0; }
extern "C" int rename(const char* from, const char* to) noexcept {
    unlink(to);
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace {

// A player who buys everywhere, in a world in which everything arrives late, twice or never.
struct Buyer : OffersWorld {
    explicit Buyer(uint32_t seed) : random(seed) {}
    bool OneIn(int times) { return random.NextInt(0, times) == 0; }

    static int CoinsIn(const std::vector<Reward>& goods) {
        int coins = 0;
        for (auto& reward : goods) coins += reward.IsCoins() ? reward.amount : 0;
        return coins;
    }
    void Press() {
        std::vector<OfferClick> forSale;
        for (auto [kind, chain, id] :
             {std::tuple(OfferKind::gemFever, EvtType::gemFever, feverId), {OfferKind::gemRiver, EvtType::gemRiver, riverId}}) {
            const OfferPlace place{
                .kind = kind,
                .eventId = id,
                .index = kind == OfferKind::gemFever ? State(id).gemFever.currentLevel : State(id).gemRiver.currentLevel};
            if (place.index >= static_cast<int>(GemFeverGemRiverRewards::Steps(chain).size()) || !owed->IsFree(place)) continue;
            const OfferStepReward& step = GemFeverGemRiverRewards::GetStep(chain, place.index);
            if (step.inApp) forSale.push_back({step.inApp->productId, place, step.All()});
            else if (owed->TakeGift(place, step.All())) expected += CoinsIn(step.All());
        }
        const SegmentOfferRow& row = player.events->back().segmentOffer->rows[0];
        for (int window : {1, 2})
            if (const OfferPlace place{.kind = OfferKind::house, .eventId = houseId, .index = window}; owed->IsFree(place))
                forSale.push_back({row.products[static_cast<size_t>(window)].iap->productId, place,
                                   row.products[static_cast<size_t>(window)].rewards, row.MakeRowFilterString()});
        for (auto& offer : personal->OfferList())
            for (auto& bundle : offer.bundles)
                if (!bundle.bought)
                    forSale.push_back({bundle.productId,
                                       {.kind = OfferKind::personal, .offerId = offer.offerId, .bundleId = bundle.bundleId},
                                       DuvadeTools::PrepareBundleItems(bundle.items)});
        if (forSale.empty()) return;
        const OfferClick click = forSale[static_cast<size_t>(random.NextInt(0, static_cast<int>(forSale.size())))];
        clicks->Note(click);
        if (OneIn(5)) return clicks->ForgetUnpaid(click.productId);
        if (OneIn(10)) return; // the store never answers
        onTheirWay.emplace_back(click.productId, fmt::format("t{}", ++transactions));
        expected += CoinsIn(click.goods);
    }
    void DeliverAny() {
        if (onTheirWay.empty()) return;
        const auto parcel = onTheirWay.begin() + random.NextInt(0, static_cast<int>(onTheirWay.size()));
        Deliver(parcel->first, parcel->second);
        if (!OneIn(4)) onTheirWay.erase(parcel); // otherwise the same purchase is delivered again
    }
    void HandOverAny() {
        const auto all = owed->All();
        if (all.empty()) return;
        const OwedPurchase& one = all[static_cast<size_t>(random.NextInt(0, static_cast<int>(all.size())))];
        CHECK(owed->CompletePurchase(one));
        CHECK_FALSE(owed->CompletePurchase(one)); // as if a second popup tried to hand it over, too
    }
    void Trouble() {
        // Pretends that the server has received all commands.
        if (!player.Journal().empty()) player.changes.AfterSuccessfulSync(player.Journal().back().Id(), 0);
        switch (random.NextInt(0, 6)) {
        case 0: std::filesystem::remove(player.folder.path / "offer-clicks.json"); break;
        case 1:
            player.commands.ExecuteOrFail(
                AdmEventStateCommand{random.NextInt(0, 2) ? feverId : houseId, [](Player&, EventState& state) { state.finished = true; }});
            break;
        case 2: personal->AddOffer(Personal()); break; // a new offer replaces the old one
        default: break;
        }
        Restart();
    }

    SplitMix random;
    std::vector<std::pair<std::string, std::string>> onTheirWay;
    int transactions = 0, expected = 0;
};

}

TEST_CASE("Everything that was paid for arrives exactly once, however late and in whatever order") {
    for (uint32_t seed = 1; seed <= 15; ++seed) {
        CAPTURE(seed);
        Buyer buyer(seed);
        buyer.personal->AddOffer(Buyer::Personal());
        for (int i = 0; i < 150; ++i) {
            switch (buyer.random.NextInt(0, 8)) {
            case 0:
            case 1:
            case 2: buyer.Press(); break;
            case 3:
            case 4: buyer.DeliverAny(); break;
            case 5:
            case 6: buyer.HandOverAny(); break;
            default: buyer.Trouble();
            }
        }
        while (!buyer.onTheirWay.empty()) buyer.DeliverAny();
        while (!buyer.owed->All().empty()) buyer.HandOverAny();
        CHECK(buyer.player.player().inAppProducts.delayed.empty());
        CHECK(buyer.Coins() == buyer.expected);
    }
}

TEST_CASE("A purchase counts for the place where its button was pressed, and only once") {
    OffersWorld world;
    const OfferPlace window{.kind = OfferKind::house, .eventId = houseId, .index = 1};
    const std::string so1 = InAppProducts::zqSo1.productId;
    world.owed->TakeGift({.kind = OfferKind::house, .eventId = houseId, .index = 0}, {ItemReward(ItemId::hand, 1)}, "zero");
    for (const char* transaction : {"a", "b"}) {
        world.clicks->Note({so1, window, {ItemReward::Coins(1100)}, "zero"});
        world.Deliver(so1, transaction);
    }
    auto owed = world.owed->All();
    REQUIRE(owed.size() == 2);
    CHECK(owed[0].isPlaceFree);
    CHECK(world.owed->CompletePurchase(owed[0]));
    CHECK_FALSE(world.owed->All()[0].isPlaceFree); // the window is already open, so this purchase only brings its goods
    CHECK(world.owed->CompletePurchase(owed[1]));
    CHECK(world.Coins() == 2200);
    CHECK(world.State(houseId).segmentOffer.boughtProducts == std::vector{0, 1});

    // The purchase from the last window also grants the house's gift and ends the event, all in a single save. By now the player
    // counts as a payer, but the house still sells what it sold before.
    world.spending.profile.lastPurchaseDate = ServerTime::GetUtcNow().ToString();
    world.clicks->Note(
        {InAppProducts::zqSo2.productId, {.kind = OfferKind::house, .eventId = houseId, .index = 2}, {ItemReward::Coins(2200)}, "zero"});
    world.Deliver(InAppProducts::zqSo2.productId, "c");
    int saves = 0;
    world.player.save.syncPlayerProgress = [&](const PlayerDto&, bool) { ++saves; };
    CHECK(world.owed->CompletePurchase(world.owed->All().at(0)));
    CHECK(saves == 1);
    CHECK(world.State(houseId).finished);
    CHECK(world.player.player().items.GetAmount(ItemId::rainbow) == 9);
}

TEST_CASE("A house keeps the row of its first window, and its gift comes with the last window of that row") {
    OffersWorld world;
    auto& rows = world.player.events->back().segmentOffer->rows;
    SegmentOfferRow small = rows[0]; // for players who have paid; one product fewer, so the house has two windows
    small.payer = SegmentOfferPayer::payer;
    small.products.pop_back();
    small.soldOutRewards = {ItemReward(ItemId::pick, 7)};
    rows.push_back(small);
    auto window = [](int index) { return OfferPlace{.kind = OfferKind::house, .eventId = houseId, .index = index}; };
    auto buy = [&](int index, const char* segment, const char* transaction) {
        world.clicks->Note({InAppProducts::zqSo2.productId, window(index), {ItemReward::Coins(100)}, segment});
        world.Deliver(InAppProducts::zqSo2.productId, transaction);
        const auto owed = world.owed->All();
        REQUIRE(owed.size() == 1);
        CHECK(world.owed->CompletePurchase(owed[0]));
        return owed[0].isPlaceFree;
    };
    SUBCASE("the third window was pressed before the house had only two") {
        world.owed->TakeGift(window(0), {ItemReward(ItemId::hand, 1)}, "payer");
        CHECK_FALSE(buy(2, "zero", "a"));
        CHECK_FALSE(world.State(houseId).finished);
        CHECK(buy(1, "payer", "b"));
        CHECK(world.State(houseId).finished);
        CHECK(world.player.player().items.GetAmount(ItemId::pick) == 7);
    }
    SUBCASE("the second window was pressed while the house had only two") {
        world.owed->TakeGift(window(0), {ItemReward(ItemId::hand, 1)}, "zero");
        CHECK(buy(1, "payer", "a"));
        CHECK_FALSE(world.State(houseId).finished);
        CHECK_FALSE(world.owed->TakeGiftBox(houseId));
    }
    SUBCASE("the game no longer knows which row the house had") {
        world.owed->TakeGift(window(0), {ItemReward(ItemId::hand, 1)}, "zero");
        world.owed->TakeGift(window(1), {ItemReward(ItemId::hand, 1)}, "zero");
        std::filesystem::remove(world.player.folder.path / "offer-clicks.json");
        world.spending.profile.lastPurchaseDate = ServerTime::GetUtcNow().ToString();
        world.Restart();
        CHECK(world.owed->TakeGiftBox(houseId));
        CHECK_FALSE(world.owed->TakeGiftBox(houseId));
        CHECK(world.player.player().items.GetAmount(ItemId::pick) == 7);
    }
}

TEST_CASE("A bundle that was handed over isn't for sale again, however the game ended after that") {
    for (bool wasPressed : {true, false}) {
        CAPTURE(wasPressed);
        OffersWorld world;
        world.personal->AddOffer(OffersWorld::Personal());
        const std::string file = world.player.folder.Text() + "/duvade-offers.json", before = Files::ReadOrFail(file);
        if (wasPressed)
            world.clicks->Note({InAppProducts::zqIo1.productId,
                                {.kind = OfferKind::personal, .offerId = "basket", .bundleId = "3300"},
                                {ItemReward::Coins(3300)}});
        world.Deliver(InAppProducts::zqIo1.productId, "a");
        std::string clicks; // the contents of the clicks' file at the moment when the goods are saved
        world.player.save.syncPlayerProgress = [&](const PlayerDto&, bool) {
            clicks = Files::ReadOrFail(world.player.folder.Text() + "/offer-clicks.json");
        };
        CHECK(world.owed->CompletePurchase(world.owed->All().at(0)));
        FileUtils::WriteAllText(file, before);
        FileUtils::WriteAllText(world.player.folder.Text() + "/offer-clicks.json", clicks);
        world.Restart();
        CHECK(world.owed->All().empty());
        CHECK(world.personal->Find("basket")->bundles[0].bought);
        CHECK_FALSE(world.personal->Find("basket")->bundles[1].bought);
    }
}

TEST_CASE("A purchase that is missing from the player's state is delivered again, with the promised goods") {
    OffersWorld world;
    const std::string save = (world.player.folder.path / "PlayerProgress").string(), before = Files::ReadOrFail(save);
    world.clicks->Note(
        {InAppProducts::zqIo1.productId, {.kind = OfferKind::personal, .offerId = "gone", .bundleId = "b"}, {ItemReward::Coins(3300)}});
    world.Deliver(InAppProducts::zqIo1.productId, "a");
    CHECK(world.owed->All().size() == 1);
    FileUtils::WriteAllText(save, before); // as if another device had continued from the older state
    world.Restart();
    CHECK(world.owed->All().empty());
    world.Deliver(InAppProducts::zqIo1.productId, "a");
    const auto owed = world.owed->All();
    REQUIRE(owed.size() == 1);
    CHECK(world.owed->CompletePurchase(owed[0]));
    CHECK(world.Coins() == 3300);
}

TEST_CASE("A purchase that was pressed once but paid twice arrives twice, even if its offer has gone") {
    OffersWorld world;
    world.clicks->Note(
        {InAppProducts::zqIo1.productId, {.kind = OfferKind::personal, .offerId = "gone", .bundleId = "b"}, {ItemReward::Coins(3300)}});
    for (const char* transaction : {"a", "b"}) world.Deliver(InAppProducts::zqIo1.productId, transaction);
    for (int left : {2, 1}) {
        const auto owed = world.owed->All();
        REQUIRE(owed.size() == left);
        world.clicks->ForgetUnpaid(InAppProducts::zqIo1.productId); // a late report that the payment failed
        CHECK(world.owed->CompletePurchase(owed[0]));
    }
    CHECK(world.Coins() == 6600);
}

TEST_CASE("A purchase without a recorded click goes to what is for sale now, and its cause shows which chain it belongs to") {
    for (const char* cause : {"gemFever", "gemRiver"}) {
        OffersWorld world;
        const std::string product = InAppProducts::zqGemFevRiv3.productId;
        for (int i = 0; i < 3; ++i)
            for (auto [kind, chain, id] :
                 {std::tuple(OfferKind::gemFever, EvtType::gemFever, feverId), {OfferKind::gemRiver, EvtType::gemRiver, riverId}})
                CHECK(world.owed->TakeGift({.kind = kind, .eventId = id, .index = i}, GemFeverGemRiverRewards::GetStep(chain, i).All()));
        world.Deliver(product, "a", cause);
        const auto owed = world.owed->All();
        REQUIRE(owed.size() == 1);
        CHECK(EnumName(owed[0].place.kind) == cause);
        CHECK(owed[0].isPlaceFree);
    }
}

TEST_CASE("The rewards of gem fever and of gem river add up to the planned amounts") {
    std::map<EvtType, std::map<ItemId, int>> sums;
    for (EvtType chain : {EvtType::gemFever, EvtType::gemRiver})
        for (auto& step : GemFeverGemRiverRewards::Steps(chain)) {
            CHECK(step.rewards.size() <= 3);
            CHECK((step.HasBox() ? step.boxRewards.size() >= 3 : !step.rewards.empty()));
            for (auto& reward : step.All())
                sums[chain][reward.type == RewardType::Item ? reward.itemId : ItemId::unlimitedLives] += reward.amount;
        }
    auto& fever = sums[EvtType::gemFever];
    auto& river = sums[EvtType::gemRiver];
    CHECK(std::vector{fever[ItemId::coin], fever[ItemId::pick], fever[ItemId::hammer], fever[ItemId::hand]} ==
          std::vector{213'900, 55, 52, 30});
    CHECK(std::vector{river[ItemId::coin], river[ItemId::pick], river[ItemId::hammer], river[ItemId::hand]} ==
          std::vector{212'900, 39, 65, 33});
    CHECK(GemFeverGemRiverRewards::GetStepIndexByInApp(EvtType::gemRiver, InAppProducts::zqGemFevRiv110.productId) == 45);
    CHECK(GemFeverGemRiverRewards::GetStepIndexByInApp(EvtType::gemFever, InAppProducts::zqSo1.productId) == -1);
    CHECK_THROWS_WITH(GemFeverGemRiverRewards::GetStep(EvtType::gemFever, 27), "Doesn't have reward for 27 step");
}

TEST_CASE("A personal offer that can't be sold or handed over is refused, and doesn't affect others") {
    auto fault = [](auto change) {
        DuvadeOfferDto offer = OffersWorld::Personal();
        change(offer);
        return DuvadeTools::FindFault(offer, [](auto& id) { return InAppProducts::duvadeProductMap.contains(id); });
    };
    auto withItem = [&](const char* item, const char* value) {
        return fault([&](auto& offer) { offer.bundles[1].items = {{item, JsonValue::Parse(value)}}; });
    };
    CHECK(fault([](auto&) {}).empty());
    CHECK(fault([](auto& offer) { offer.bundles.clear(); }) == "no bundles");
    CHECK(fault([](auto& offer) { offer.bundles[0].productId = "zensquarry.so_1"; }) == "invalid productId zensquarry.so_1");
    CHECK(fault([](auto& offer) { offer.bundles[1].items.clear(); }) == "bundle 4400 is empty");
    CHECK(withItem("coin", "1") == "");
    CHECK(withItem("Coin", "1") == "Unknown itemId: Coin");
    CHECK(withItem("99999", "1") == "Unknown itemId: 99999");
    CHECK(withItem("coin", "0") == "Invalid value: 0 for itemId: coin");
    CHECK(withItem("coin", "2.0") == "Invalid item value: 2.0 for itemId: coin");
    CHECK(withItem("coin", "4294967297") == "Invalid item value: 4294967297 for itemId: coin");

    OffersWorld world;
    FileUtils::WriteAllText(world.player.folder.Text() + "/duvade-offers.json",
                            R"({"offers":[7,{"offerId":"cut"},)" + WriteJsonText(OffersWorld::Personal(), JsonProfile::plain) + "]}");
    world.Restart();
    CHECK(world.personal->OfferList().size() == 1);
    FileUtils::WriteAllText(world.player.folder.Text() + "/duvade-offers.json", R"({"offers":[{"offerId":)");
    world.Restart();
    CHECK(world.TakeErrors().size() == 1);
    CHECK(world.personal->OfferList().empty());
    CHECK(Files::ReadOrFail(world.player.folder.Text() + "/duvade-offers.json.unreadable") == R"({"offers":[{"offerId":)");
}

TEST_CASE("A personal offer is shown only once at its moment in the game, and is gone when that moment is over") {
    OffersWorld world;
    DuvadeOfferStorage& offers = *world.personal;
    std::vector<std::string> ignored;
    offers.onOfferIgnore.Add([&](const DuvadeOfferDto& offer) { ignored.push_back(offer.offerId); });
    const int64_t now = ServerTime::GetTimeUnixSeconds();
    offers.AddOffer(OffersWorld::Personal("brief"));
    offers.RemoveOneShotOffer("endGame");
    CHECK(offers.OfferList().empty());
    DuvadeOfferDto timed = OffersWorld::Personal("timed"), next = OffersWorld::Personal("next");
    timed.expires = now + 60;
    next.expires = now + 600;
    offers.AddOffer(timed);
    offers.AddOffer(next);
    offers.RemoveOneShotOffer("endGame"); // the offer stays, because it has a time limit
    CHECK(offers.TryGetOfferForShow("endGame")->offerId == "timed");
    CHECK_FALSE(offers.TryGetOfferForShow("startGame"));
    TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromSeconds(61));
    DuvadeOfferDto* shown = offers.TryGetOfferForShow("endGame");
    REQUIRE(shown);
    CHECK(shown->offerId == "next"); // the expired offer doesn't hide it
    CHECK(ignored == std::vector<std::string>{"timed"});
    offers.IncreaseShowCount(*shown);
    CHECK_FALSE(offers.TryGetOfferForShow("endGame"));
    world.Restart();
    CHECK_FALSE(world.personal->TryGetOfferForShow("endGame"));
    world.personal->AddOffer(OffersWorld::Personal("once"));
    world.personal->MarkBought("next", "3300");
    world.Restart();
    CHECK(world.personal->Find("next")->bundles[0].bought);
    TestGame::SetNow(ServerTime::GetUtcNow() - TimeSpan::FromSeconds(61)); // now the device has the right date again
    CHECK(world.personal->TryGetOfferForShow("endGame")->offerId == "timed");
}
