#include <cmath>
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "events/core/EventCalendar.h"
#include "foundation/FileUtils.h"
#include "player/gamedata/EventMetaDto.h"
#include "tests/offers/OffersWorld.h"

// Returns the different offer houses (segmentOffer) of the game's own calendar.
static std::vector<SegmentOffer> HousesOfTheCalendar(const App& app) {
    const JsonValue calendar = JsonValue::Parse(Resources::LoadText("events/calendar.json").value(), "", JsonValue::Dialect::relaxed);
    std::vector<JsonValue> events, written;
    for (int week = 0; week < 52; week += 4) { // an events file covers only four weeks, but a house may have more `turns`
        const DateTime from = ServerTime::GetUtcNow() + TimeSpan::FromDays(7 * week);
        const JsonValue file = EventCalendar::MakeEventsFile(calendar, {}, from, [](const std::string& fault) { FAIL(fault); });
        std::ranges::copy(file["events"].Items(), std::back_inserter(events));
    }
    std::vector<SegmentOffer> houses;
    for (auto& entry : events) {
        if (entry["tpe"].Text() != "segmentOffer" || Contains(written, entry["segmentOffer"])) continue;
        written.push_back(entry["segmentOffer"]);
        EventMetaDto dto;
        ReadJson(entry, dto);
        houses.push_back(*MakeEventMeta(
                              dto, [&](const std::string& id) { return app.game->catalogue.GetProduct(id); },
                              [](const std::string& fault) { FAIL(fault); })
                              .segmentOffer);
    }
    return houses;
}

// Returns what these rewards cost in coins, at the shop's own prices.
static double Worth(const std::vector<Reward>& rewards, const GameDataModel& tables) {
    double worth = 0;
    for (auto& reward : rewards) {
        if (reward.IsCoins()) worth += reward.amount;
        for (auto& offer : tables.shopOffers.GetAllMetas())
            if (offer.rewards[0].Id == EnumName(reward.itemId))
                worth += static_cast<double>(offer.price.Count) * reward.amount / offer.rewards[0].Count;
    }
    return worth;
}

TEST_CASE("There is an offer house for every player, and its discounts match the real savings") {
    OffersWorld world;
    const std::vector<SegmentOffer> houses = HousesOfTheCalendar(world.app);
    const DateTime now = ServerTime::GetUtcNow();
    for (int level : {2, 39, 40, 5000})
        for (int days : {-1, 0, 30, 31, 60, 61})
            for (double spent : {0.0, 4.99, 5.0, 15.0, 900.0}) {
                UserAnalyticsDto profile{spent, spent, (now - TimeSpan::FromDays(days)).ToString()};
                if (days < 0) profile.lastPurchaseDate.reset();
                CAPTURE(level);
                CAPTURE(days);
                CAPTURE(spent);
                REQUIRE(std::ranges::any_of(houses, [&](auto& house) { return SegmentRows::Select(house, level, profile, now); }));
            }
    for (auto& house : houses)
        for (auto& row : house.rows) {
            CAPTURE(row.MakeRowFilterString());
            double cheapest = 1e9;
            for (auto& product : row.products) {
                if (!product.iap) continue;
                CAPTURE(product.iap->productId);
                const double coins = Worth(product.rewards, world.player.tables);
                const BankIap& bank =
                    *std::ranges::min_element(BankIaps::coins, {}, [&](auto& iap) { return std::abs(iap.rewards[0].amount - coins); });
                const double price = coins * bank.iapProduct->revenueInUsd.ToDouble() / bank.rewards[0].amount,
                             saved = 1 - product.iap->revenueInUsd.ToDouble() / price;
                CHECK(product.discountPercent.value_or(0) == static_cast<int>(saved * 10) * 10);
                CHECK(saved >= 0.5);
                cheapest = std::min(cheapest, coins);
            }
            CHECK(Worth(row.soldOutRewards, world.player.tables) == doctest::Approx(cheapest));
        }
}

TEST_CASE("A row that the house can't show or sell is skipped, and the next one is for sale") {
    const SegmentOfferProduct whole{&InAppProducts::zqSo1, 50, {ItemReward::Coins(1100)}}, empty{&InAppProducts::zqSo2, 50, {}};
    const SegmentOfferProduct timed{&InAppProducts::zqSo2, 50, {UnlimitedItemsReward(ItemId::bomb, 900)}},
        life{&InAppProducts::zqSo2, 50, {LifeReward(1)}}, uncounted{&InAppProducts::zqSo2, 50, {ItemReward::Coins(0)}},
        banks{&InAppProducts::zqCoinsFor6, 50, {ItemReward::Coins(1100)}};
    const std::vector<std::vector<SegmentOfferProduct>> broken{
        {}, {whole}, {whole, whole, whole, whole}, {whole, empty}, {whole, timed}, {whole, life}, {whole, uncounted}, {whole, banks}};
    for (auto& products : broken) {
        const SegmentOffer house{
            {{.payer = SegmentOfferPayer::zero, .products = products}, {.payer = SegmentOfferPayer::zero, .products = {whole, whole}}}};
        CHECK(SegmentRows::Select(house, 20, {}, ServerTime::GetUtcNow()) == &house.rows[1]);
    }
}

TEST_CASE("Nobody loses a paid purchase because the file of clicks is damaged") {
    const std::string whole =
        R"({"productId":"zensquarry.so_1","place":{"kind":"house","eventId":6,"index":1},"goods":[{"itemId":"coin","count":700}],"segment":"zero"})";
    struct {
        const char* name;
        std::string file;
        int coins;
    } cases[] = {
        {"as it was", R"({"clicks":[)" + whole + "]}", 700},
        {"among strangers",
         R"({"clicks":[7,{"productId":"zensquarry.so_1","goods":[{"itemId":"gold","count":9}]},)" + whole +
             R"(],"segments":["?"],"more":1})",
         700},
        // If the file contains no valid click for the purchase, the player gets what the product contains now: 1100 coins.
        {"an impossible count",
         R"({"clicks":[{"productId":"zensquarry.so_1","place":{"kind":"house","eventId":6,"index":1},"goods":[{"itemId":"coin","count":-5}]}]})",
         1100},
        {"cut", R"({"clicks":[{"productId":"zens)", 1100},
        {"empty", "", 1100}};
    for (auto& [name, file, coins] : cases) {
        CAPTURE(name);
        OffersWorld world;
        FileUtils::WriteAllText(world.player.folder.Text() + "/offer-clicks.json", file);
        world.Restart();
        const int before = world.Coins();
        world.Deliver("zensquarry.so_1", "t1");
        const auto owed = world.owed->All();
        REQUIRE(owed.size() == 1);
        CHECK(world.owed->CompletePurchase(owed[0]));
        CHECK(world.Coins() - before == coins);
    }
}
