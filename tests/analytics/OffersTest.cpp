#include "ui/services/Offers.h"
#include "engine/files/AtomicWrite.h"
#include "foundation/encoding/Signature.h"
#include "player/gamedata/DuvadeOffer.h"
#include "tests/analytics/ReportsWorld.h"

struct HeardOffers : DuvadeModule {
    std::vector<std::string> told;
    void AddOffer(const DuvadeOfferDto& offer) override { told.push_back(offer.offerId + " at " + offer.marker); }
    void SetTestStatus(const std::optional<std::string>& status) override { told.push_back(status.value_or("none")); }
};

struct OffersWorld : ReportsWorld {
    OffersWorld() {
        web.On(pushUrl, {.body = "{}"});
        app.Register<DuvadeModule>(offers);
    }
    std::shared_ptr<HeardOffers> offers = std::make_shared<HeardOffers>();
    const WebRequest& Last() const {
        const auto last = std::ranges::find_if(web.requests.rbegin(), web.requests.rend(),
                                               [](auto& request) { return request.url.ends_with("process_events"); });
        return *last;
    }
    static std::string Header(const WebRequest& request, const std::string& name) {
        const auto found = std::ranges::find(request.headers, name, &std::pair<std::string, std::string>::first);
        return found == request.headers.end() ? "" : found->second;
    }
};

static std::string OfferOf(const std::string& productId) {
    return R"({"testStatus":"B","offer":{"offerId":"o1","bundles":[{"bundleId":"b","productId":")" + productId +
           R"(","items":{"coin":100}}]}})";
}

TEST_CASE("The request for an offer is signed, includes the waiting reports, and may return an offer") {
    OffersWorld world;
    world.web.On(offersUrl, {.body = OfferOf("personal")});
    world.stats->OnChangeActiveTown(2);
    const Pending<> answered = world.stats->TrackGameplayMarker("endGame");
    world.Run(0.1f);
    CHECK(answered.IsDone());
    CHECK(world.offers->told == std::vector<std::string>{"o1 at endGame", "B"});
    const WebRequest& request = world.Last();
    CHECK(JsonValue::Parse(request.body)["events"].Items().size() == 1);
    CHECK(OffersWorld::Header(request, "X-QUORVEL-SIGNATURE") == Sign(BytesOfHex(GameSettings::Get().offersKey), request.body));
    CHECK(OffersWorld::Header(request, "X-QUORVEL-BATCH-ID") != "");

    world.stats->TrackGameplayMarker("startGame"); // this time no reports are waiting, so only the marker is sent
    world.Run(0.1f);
    CHECK(JsonValue::Parse(world.Last().body).Find("events") == nullptr);
    CHECK(OffersWorld::Header(world.Last(), "X-QUORVEL-BATCH-ID") == "");
}

TEST_CASE("Code that waits for an offer continues, whatever the server does") {
    for (const WebReply& answer : {FakeWeb::Lost(), WebReply{.status = 500}, WebReply{.body = "<html>"}}) {
        OffersWorld world;
        world.web.On(offersUrl, answer, 5);
        const Pending<> first = world.stats->TrackGameplayMarker("startGame");
        world.Run(1);
        const Pending<> second = world.stats->TrackGameplayMarker("endGame"); // replaces the first marker
        CHECK(first.IsDone());
        CHECK_FALSE(second.IsDone());
        world.Run(6);
        CHECK(second.IsDone());
        CHECK_FALSE(second.IsCancelled());
        world.TakeErrors();
    }
}

TEST_CASE("A reply that can't be used causes one line in the log, and the reports aren't sent again") {
    struct {
        std::string answer, says;
        bool asks = true;
    } const cases[] = {{"<html>", "Error parsing response"},
                       {R"({"status":"maintenance"})", "This isn't a reply of the server"},
                       {OfferOf("unknown"), "Cannot add offer: invalid productId unknown"},
                       {R"({"offer":{"offerId":"o1"}})", "Cannot add offer: no bundles"},
                       {OfferOf("personal"), "Cannot add offer: gameplayMarkerData was null", false}};
    for (auto& [answer, says, asks] : cases) {
        CAPTURE(answer);
        OffersWorld world;
        world.web.On(offersUrl, {.body = answer});
        world.stats->OnChangeActiveTown(2);
        if (asks) world.stats->TrackGameplayMarker("endGame");
        world.Run(32);
        std::vector<std::string> lines = world.TakeErrors();
        std::ranges::move(world.TakeWarnings(), std::back_inserter(lines));
        REQUIRE(lines.size() == 1);
        CHECK(lines[0] == Containing(says));
        CHECK(world.Sent(offersUrl).size() == 1);
        for (auto& line : world.offers->told) CHECK(line != Containing("o1"));
    }
}

TEST_CASE("Developers can follow each report in the log") {
    OffersWorld world;
    world.web.On(offersUrl, {.body = "{}"}, 1.2f); // slower than the next attempt to send
    AtomicWrite(world.Folder("duvade-verbose-log"), "");
    world.stats->OnChangeActiveTown(2);
    world.Run(2);
    for (const char* says : {"event added to batch", "Written batch with 1 event(s) to store: 1 and created new batch",
                             "sending 1, body: ", "skip schedule run: send operation in progress", "sent successfully", "deleted: 1"}) {
        CAPTURE(says);
        CHECK(std::ranges::any_of(world.lines, [&](auto& line) { return line.find(says) != std::string::npos; }));
    }
}
