#include "commands/families/Purchases.h"
#include "engine/Device.h"
#include "engine/Machine.h"
#include "engine/draw/Window.h"
#include "foundation/EvtType.h"
#include "match3/board/GameCore.h"
#include "match3/levelfiles/LevelText.h"
#include "player/gamedata/DuvadeOffer.h"
#include "tests/analytics/ReportsWorld.h"

// Whether the data contains everything in `wanted`, with the same values.
static bool Holds(const JsonValue& data, const JsonValue& wanted) {
    return std::ranges::all_of(wanted.Members(),
                               [&](auto& member) { return data.Find(member.first) && *data.Find(member.first) == member.second; });
}

// A new report needs a row here: the name of its event, the data besides the shared parameters, and the call that reports it.
static const struct {
    const char* event;
    const char* data;
    std::function<void(StatsModule&)> report;
} reports[] = {
    {"changeActiveTown", R"({"townId":2})", [](auto& stats) { stats.OnChangeActiveTown(2); }},
    {"inventory", R"({"contextType":"town","contextId":"campaign","gameId":null,"townId":1})", [](auto& stats) { stats.OnInventory(); }},
    {"reward", R"({"rewardType":"boatRace","items":{"coin":5},"rewardTier":3})",
     [](auto& stats) { stats.OnReward({{"coin", 5}}, StatRewardType::boatRace, 3); }},
    {"virtualCurrencyPurchase", R"({"productId":"hammers","purchase":{"hammer":3},"payment":{"coin":240},"uiContext":"board"})",
     [](auto& stats) { stats.OnVirtualCurrencyPurchase("hammers", {{"hammer", 3}}, {{"coin", 240}}, "board"); }},
    {"boatRaceComplete", R"({"liveOpsId":"7","win":true,"winPlace":1,"sessionsCount":2})",
     [](auto& stats) { stats.OnBoatRaceComplete(7, true, 1, 2); }},
    {"hourCompetComplete", R"({"liveOpsId":"7","hcType":"rainingHearts","score":9})",
     [](auto& stats) { stats.OnHourCompetitionComplete(true, 9, 7, HourCompetitionType::rainingHearts); }},
    {"activateGemFever", R"({"leveOpsId":"7"})", [](auto& stats) { stats.OnActivateGemFeverRewardEvent(1, 2, "7", "p"); }},
    {"activateGemRiver", R"({"liveOpsId":"7"})", [](auto& stats) { stats.OnActivateGemRiverRewardEvent(1, 2, "7", "p"); }},
    {"decorRoomDeactivation", R"({"roomId":1,"result":"timeout"})",
     [](auto& stats) { stats.OnDecorRoomDeactivation(1, RoomDecorState::endedTimeout); }},
    {"uiAction", R"({"actionType":"17_so","cause":"SegmentOfferPopup","additionalParams":{"soFilterString":"payer"}})",
     [](auto& stats) { stats.OnSegmentOfferPopupShow(17, "payer"); }},
    {"uiAction", R"({"actionType":"rateUsShow","cause":null})", [](auto& stats) { stats.OnRateUsShow(); }},
    {"installReferrer", R"({"referrer":"type=ad"})", [](auto& stats) { stats.OnInstallReferrerMm("ad", ""); }},
    {"inAppPurchaseConfirmed", R"({"productId":"pack","price":1.99,"rawPrice":"1.99","platformReceiptId":"o|r","currency":"EUR"})",
     [](auto& stats) {
         stats.OnInAppPurchaseConfirmed({.inAppProductId = "pack",
                                         .isoCurrencyCode = "EUR",
                                         .localizedPrice = Decimal::Parse("1.99"),
                                         .priceRaw = " ",
                                         .orderId = "o",
                                         .receiptId = "r"});
     }},
    {"inAppPurchasePayment",
     R"({"productId":"p","offer":false,"duvadeOffer":{"offerId":"o","bundleId":"b"}})", // "offer" is false for personal offers
     [](auto& stats) {
         const SimpleProduct product{.inAppProductId = "p"};
         const DuvadeBundleIapDto bundle{"p", "o", "b"};
         stats.OnInAppPurchasePayment({.product = product, .offer = &bundle});
     }},
    {"woodenLivesStatus", R"({"woodenLives":3})",
     [](auto& stats) { stats.OnWoodenLivesStatus(3, {}), stats.OnWoodenLivesStatus(3, {}); }}, // only changes are reported
    {"duvadeOfferGet",
     R"({"offerId":"o","offerName":"Hello","description":null,"bundles":[{"bundleId":"b","productId":"p","discount":null,"items":{"coin":5}}]})",
     [](auto& stats) {
         stats.OnDuvadeOfferGet({.offerId = "o",
                                 .offerName = {{"en", "Hello"}, {"de", "Hallo"}},
                                 .bundles = {{.bundleId = "b", .productId = "p", .items = {{"coin", 5}}}}});
     }},
    {"duvadeOfferTest", R"({"testStatus":null})", [](auto& stats) { stats.OnDuvadeOfferTest(""); }},
    {"adIntError", R"({"placement":"win","provider":"fake","error":"none","errorCode":"1"})",
     [](auto& stats) { stats.OnAdIntError("win", "fake", "none", "1"); }},
};

TEST_CASE("Each report is sent as one event with the right data") {
    ReportsWorld world;
    world.web.On(pushUrl, {.body = "{}"});
    world.web.On(offersUrl, {.body = "{}"});
    for (auto& row : reports) row.report(*world.stats);
    world.Run(1.5f);
    const auto sent = world.Sent(pushUrl);
    REQUIRE(sent.size() == std::size(reports));
    for (size_t i = 0; i < sent.size(); ++i) {
        CAPTURE(sent[i].ToText());
        CHECK(sent[i]["eventType"].Text() == reports[i].event);
        CHECK(Holds(sent[i]["eventData"], JsonValue::Parse(reports[i].data)));
    }
    for (auto& line : world.lines) CHECK(line != Containing("o|r")); // receipts are never logged
}

TEST_CASE("The reports about a level say what was left to do, and whether moves were bought") {
    ReportsWorld world;
    world.web.On(pushUrl, {.body = "{}"});
    world.web.On(offersUrl, {.body = "{}"});
    LevelStructure record = LevelText::Parse("moves 9\ncolours R G B\ngoal COLOR R 5\n\nboard\nR G B\nB R G\n", "level").record;
    record.LevelId = 10;
    GameCore level({}, StartLevel(std::make_shared<LevelStructure>(record), 0, Match3GameReason::Common, {{BoosterId::BOMB}}));
    world.stats->OnLevelStart();
    world.stats->OnLevelLoss();
    level.TurnsManager.OnBuyExtraTurns(5);
    world.stats->OnLevelWin();
    world.Run(1.5f);
    const char* const expected[][2] = {
        {"levelStart", R"({"levelNum":10,"boosters":["BOMB"]})"},
        {"levelLoss", R"({"levelNum":10,"objectivesLeft":{"REMOVE_COLOR":5},"helpUsed":false})"},
        {"levelWin", R"({"levelNum":10,"turnsLeft":14,"helpUsed":true,"payedMovements":1})"},
    };
    const auto sent = world.Sent(pushUrl);
    REQUIRE(sent.size() == std::size(expected));
    for (size_t i = 0; i < sent.size(); ++i) {
        CAPTURE(sent[i].ToText());
        CHECK(sent[i]["eventType"].Text() == expected[i][0]);
        CHECK(Holds(sent[i]["eventData"], JsonValue::Parse(expected[i][1])));
    }
}

TEST_CASE("The first report describes the machine, but doesn't contain the name that its owner gave it") {
    ScreensWorld world;
    Window::Open({"", 640, 360});
    Device::orientation = Device::Orientation::Portrait;
    JsonValue machine;
    Machine::Ask([&](const Machine& own) { machine = EventParams(&world.app).FillSysInfo(own).data; });
    CAPTURE(machine.ToText());
    CHECK(machine["deviceType"].Text() == "Handheld");
    CHECK(machine["deviceName"].Text() == "");
    for (const char* key : {"operatingSystem", "graphicsDeviceName", "graphicsDeviceVendor", "graphicsDeviceType"})
        CHECK(machine[key].Text() != "");
    CHECK(machine["systemMemorySize"].Integer() > 0);
    Device::orientation = Device::Orientation::Undefined;
    Window::Close();
}
