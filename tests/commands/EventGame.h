#pragma once
#include <list>
#include "commands/families/LevelPlay.h"
#include "foundation/EvtType.h"
#include "tests/commands/TestGame.h"

inline const DateTime now = DateTime::FromUnixSeconds(TestGame::startSeconds);

// One live event of each kind; its id is the number of the kind.
inline std::vector<BundleEventMeta> AllEvents() {
    std::vector<BundleEventMeta> events;
    for (EvtType type : EnumValues<EvtType>()) {
        BundleEventMeta& meta = events.emplace_back();
        meta.id = static_cast<int>(type);
        meta.tpe = type;
        meta.name = EnumName(type);
        meta.start = now - TimeSpan::FromDays(1);
        meta.pass = now + TimeSpan::FromDays(1);
        meta.end = now + TimeSpan::FromDays(2);
        meta.durationMinutes = 60;
    }
    events[static_cast<int>(EvtType::tournament)].tournament = Tournament{.kind = 2, .leagues = {{.num = 1, .placeUp = 3}, {2, 3, 3, {}}}};
    events[static_cast<int>(EvtType::firstTry)].firstTry = FirstTry{{{1, {}}, {2, {}}}};
    events[static_cast<int>(EvtType::bracelet)].bracelet = Bracelet{{{1, 5, UnresolvedRewardList({ItemReward::Coins(9)}, {})}, {2, 5, {}}}};
    events[static_cast<int>(EvtType::hourCompetition)].hourCompetition = HourCompetition{HourCompetitionType::rainingHearts};
    return events;
}

inline const BundleEventMeta& Meta(EvtType type) {
    static const std::vector<BundleEventMeta> events = AllEvents();
    return events[static_cast<int>(type)];
}

// Returns a part of the player's save, in JSON: an event that was activated just now. `members`: more JSON members of this event.
inline std::string Event(EvtType type, const std::string& members = "") {
    return fmt::format(R"("bundleEvents":{{"events":[{{"id":{},"activated":{}{}{}}}]}})", static_cast<int>(type), now.ToUnixMillis(),
                       members.empty() ? "" : ",", members);
}

inline std::string Race() {
    return Event(EvtType::boatRace, R"("boatRace":{"sessionsCount":1,"currentSession":{"groupId":"g7","startTime":1700000000}})");
}

// A finished game of a campaign level.
inline const GameStatistics& Game(int levelNum, Match3GameResult result, std::optional<int> buildingId) {
    static std::list<GameStatistics> games;
    auto level = std::make_shared<LevelStructure>();
    level->GroupId = 1;
    level->LevelId = levelNum;
    StartLevel start(level);
    start.buildingId = buildingId;
    games.emplace_back(start).gameResultState = result;
    return games.back();
}

// A game with a shop and all live events. `has`: members of the player's save, in JSON.
struct EventGame : TestGame {
    explicit EventGame(const std::string& has = "")
        : TestGame(R"({"userId":"u1","language":"en",)" + (has.empty() ? R"("sagaLoop":0)" : has) + "}") {
        events = AllEvents();
    }
    std::map<std::string, InAppProduct> products = {
        {"pack", {"pack", true, false, 1}},         {"segment", {"segment", false, true, 1}}, {"piggy", {"piggy", false, false, 1}},
        {"personal", {"personal", false, true, 1}}, {"stray", {"stray", false, false, 1}},    {"empty", {"empty", true, false, 1}},
    };
    std::vector<Reward> pack = {ItemReward::Coins(1000), ItemReward(ItemId::bomb, 2)};
    const InAppProduct* GetProduct(const std::string& id) const override { return products.contains(id) ? &products.at(id) : nullptr; }
    const std::vector<Reward>* GetBankPack(const std::string& id) const override { return id == "pack" ? &pack : nullptr; }
    bool IsPiggyBank(const std::string& id) const override { return id == "piggy"; }
    bool IsPersonalOffer(const std::string& id) const override { return id == "personal"; }
    int PiggyCoinsAtClick(const SimpleProduct&) override { return 3500; }
    const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct&, int, const InAppProduct&) override {
        told.push_back("the offer pays");
        return nullptr;
    }
};
