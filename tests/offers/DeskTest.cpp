#include "events/offers/OffersDesk.h"
#include "tests/offers/OffersWorld.h"

Feature OffersFeature();

namespace {

// The whole feature, as the shop and the town know it.
struct DeskWorld : OffersWorld {
    DeskWorld() { OffersFeature().plugIn(app); }
    OffersDesk& desk() { return OffersDesk::Of(app); }
    Lines ItemReports() {
        Lines reports = player.Told();
        std::erase_if(reports, [](auto& line) { return !line.starts_with("items "); });
        return reports;
    }
};

}

TEST_CASE("each offer reports its goods once: a personal one as it is paid, others as they are handed over") {
    for (bool isPersonal : {true, false}) {
        CAPTURE(isPersonal);
        DeskWorld world;
        const std::string product = (isPersonal ? InAppProducts::zqIo1 : InAppProducts::zqSo1).productId;
        const OfferPlace place = isPersonal ? OfferPlace{.kind = OfferKind::personal, .offerId = "basket", .bundleId = "3300"} : OfferPlace{.kind = OfferKind::house, .eventId = houseId, .index = 1};
        world.desk().clicks.Note({product, place, {ItemReward::Coins(1100)}});
        world.Deliver(product, "a");
        CHECK(world.ItemReports().size() == (isPersonal ? 1 : 0));
        const auto owed = world.desk().owed.All();
        REQUIRE(owed.size() == 1);
        CHECK(world.desk().owed.HandOver(owed[0]));
        CHECK(world.ItemReports().size() == (isPersonal ? 0 : 1));
    }
}

TEST_CASE("a purchase whose click nobody saw waits in town until it is known what is for sale") {
    DeskWorld world;
    for (int step : {0, 1, 2}) CHECK(world.desk().owed.TakeGift({.kind = OfferKind::gemFever, .eventId = feverId, .index = step}, {ItemReward::Coins(1)}));
    world.Deliver(InAppProducts::zqGemFevRiv3.productId, "a", "gemFever");
    auto events = std::exchange(world.player.events, std::nullopt);            // the file is still on its way
    CHECK_FALSE(world.desk().OwedInTown());
    SUBCASE("it comes") {
        world.player.events = std::move(events);
        CHECK_FALSE(world.desk().OwedInTown());         // its button may still come
        CHECK(world.desk().OwedAt(OfferKind::gemFever, feverId));
    }
    SUBCASE("it never comes") {
        world.player.Pass(11);
        CHECK(world.desk().OwedInTown());
    }
}
