#include "commands/families/BoatRace.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetition.h"
#include "commands/families/Leagues.h"
#include "commands/families/LevelPlay.h"
#include "commands/families/Offers.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/Settings.h"
#include "commands/families/Town.h"
#include "tests/commands/TestGame.h"

// One row for each command: what the player had, what runs, its entry in the journal, and what the game was told.

static const DateTime now = DateTime::FromUnixSeconds(TestGame::startSeconds);

// One live event of each kind; its id is the number of the kind.
static std::vector<BundleEventMeta> AllEvents() {
    std::vector<BundleEventMeta> events;
    for (EvtType type : EnumValues<EvtType>()) {
        BundleEventMeta& meta = events.emplace_back();
        meta.id = (int)type;
        meta.tpe = type;
        meta.name = EnumName(type);
        meta.start = now - TimeSpan::FromDays(1);
        meta.pass = now + TimeSpan::FromDays(1);
        meta.end = now + TimeSpan::FromDays(2);
        meta.durationMinutes = 60;
    }
    events[(int)EvtType::tournament].tournament = Tournament{.kind = 2, .leagues = {{.num = 1, .placeUp = 3}, {2, 3, 3, {}}}};
    events[(int)EvtType::firstTry].firstTry = FirstTry{{{1, {}}, {2, {}}}};
    events[(int)EvtType::bracelet].bracelet = Bracelet{{{1, 5, UnresolvedRewardList({ItemReward::Coins(9)}, {})}, {2, 5, {}}}};
    events[(int)EvtType::hourCompetition].hourCompetition = HourCompetition{HourCompetitionType::rainingHearts};
    return events;
}

// The player's state of an event, active since now.
static std::string Event(EvtType type, const std::string& members = "") {
    return fmt::format(R"("bundleEvents":{{"events":[{{"id":{},"activated":{}{}{}}}]}})", (int)type, now.ToUnixMillis(),
                       members.empty() ? "" : ",", members);
}

static std::string Race() {
    return Event(EvtType::boatRace, R"("boatRace":{"sessionsCount":1,"currentSession":{"groupId":"g7","startTime":1700000000}})");
}

static const SimpleProduct store{.inAppProductId = "", .cause = "bank"};
static SimpleProduct Product(const char* id) {
    SimpleProduct product = store;
    product.inAppProductId = id;
    return product;
}

struct Row {
    std::string has;                                   // members of the saved player
    std::function<void(TestGame&)> run;
    std::string entry;                                 // name(arguments)
    std::string changes;                               // path=value; ~path: removed; +path=value: added
    TestGame::Lines told;
};

template<class C> std::function<void(TestGame&)> Run(C command) {
    return [command](TestGame& test) {
        if constexpr (IsOldCommand<C>) {
            test.commandsOld.Execute(command);
        } else {
            test.commands.ExecuteOrFail(C(command));
        }
    };
}

static const GameStatistics& Game(int levelNum, Match3GameResult result, std::optional<int> buildingId) {
    static std::list<GameStatistics> games;
    auto level = std::make_shared<LevelStructure>();
    level->GroupId = 1;
    level->LevelId = levelNum;
    StartLevel start(level);
    start.buildingId = buildingId;
    games.emplace_back(start).gameResultState = result;
    return games.back();
}

static const std::vector<BundleEventMeta> metas = AllEvents();
static const BundleEventMeta& Meta(EvtType type) { return metas[(int)type]; }
static const RebuyMovesMeta moves{"m2", 2, 5, {{RewardType::Item, "bomb", 1}, {RewardType::Item, "material1", 2}}, 400};
static const std::string coins = R"("items":[{"id":"coin","count":1000}])";
static const std::vector<Reward> gift = {ItemReward::Coins(5), ItemReward(ItemId::hammer, 1)};

static const std::vector<Row> rows = {
#include "tests/commands/FamilyRows.inc"
};

struct Shop : TestGame {
    using TestGame::TestGame;
    std::map<std::string, InAppProduct> products = {
        {"pack", {"pack", true, false, 1}}, {"segment", {"segment", false, true, 1}}, {"piggy", {"piggy", false, false, 1}},
        {"personal", {"personal", false, true, 1}}, {"stray", {"stray", false, false, 1}}, {"empty", {"empty", true, false, 1}},
    };
    std::vector<Reward> pack = {ItemReward::Coins(1000), ItemReward(ItemId::bomb, 2)};
    const InAppProduct* GetProduct(const std::string& id) const override { return products.contains(id) ? &products.at(id) : nullptr; }
    const std::vector<Reward>* GetBankPack(const std::string& id) const override { return id == "pack" ? &pack : nullptr; }
    bool IsPiggyBank(const std::string& id) const override { return id == "piggy"; }
    bool IsPersonalOffer(const std::string& id) const override { return id == "personal"; }
    const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct&, int, const InAppProduct&) override {
        told.push_back("the offer pays");
        return nullptr;
    }
};

static std::string Describe(const JsonValue& operations) {
    std::string text;
    for (const JsonValue& operation : operations.Items()) {
        const std::string& op = operation["op"].Text();
        text += (text.empty() ? "" : " ") + std::string(op == "add" ? "+" : op == "remove" ? "~" : "") + operation["path"].Text();
        if (op != "remove") {
            text += "=" + operation["value"].ToText();
        }
    }
    return text;
}

TEST_CASE("each command changes what it says, and its entry replays it") {
    for (const Row& row : rows) {
        CAPTURE(row.entry);
        Shop test(R"({"userId":"u1","language":"en",)" + (row.has.empty() ? R"("sagaLoop":0)" : row.has) + "}");
        test.events = metas;
        test.playGamesUserId = "g1";
        JsonValue state = test.Tree();
        row.run(test);
        std::string entry, changes;
        if (!test.Journal().empty()) {
            PlayerPatchDto patch = test.Journal().back().Read();
            entry = fmt::format("{}({})", patch.cmd, patch.cmdArgs);
            JsonValue operations = JsonValue::Parse(patch.diff.text);
            changes = Describe(operations);
            JsonPatch::Apply(state, operations);
        }
        CHECK(entry == row.entry);
        CHECK(changes == row.changes);
        CHECK(test.told == row.told);
        CHECK(JsonPatch::Differences(state, test.Tree()) == std::vector<std::string>());
        CHECK(test.warnings == TestGame::Lines());
        if (getenv("WRITE")) fmt::print("{}\n    \"{}\", R\"({})\", {{{}}}}},\n", (int)(&row-&rows[0]), entry, changes, fmt::join(test.told, "\", \""));
    }
}
