#include "tests/competitions/CompetitionsWorld.h"
#include "tools/gameserver/Groups.h"

namespace {

// The test server at the given time, with its players.
struct GroupServer {
    explicit GroupServer(DateTime now) : players((TestGame::SetNow(now), folder)) {}
    static AuthDto AuthOf(const char* device, const std::string& userId) {
        return {.platform = "test", .sn = "mob", .mob = MobAuthDto{userId, ProgressSignature::Sign(userId)}, .playerId = device};
    }

    const CompetitionsWorld world{CompetitionsWorld::Rivals::onServer};
    const std::string folder = world.player.folder.Text() + "/server";
    Players players;
    Groups groups{players, folder, ""};
};

}

// The race ends when three boats have arrived.
TEST_CASE("The test server puts players who start at the same time into the same race") {
    GroupServer server(DateTime::Of(2022, 10, 6) + TimeSpan::FromHours(10));
    auto& [world, folder, players, groups] = server;
    auto begin = [&](const char* device) {
        GroupInitReq request;
        InitReq login;
        login.auth = GroupServer::AuthOf(device, "");
        request.auth = GroupServer::AuthOf(device, players.OnInit(login).userId);
        return std::pair(request.auth, groups.OnInit("boat-race", request));
    };
    auto sail = [&](const std::optional<AuthDto>& auth, const std::string& group, int score) {
        GroupScoresReq request;
        request.auth = auth;
        request.score = score;
        return groups.OnUpdate(group, request);
    };
    const auto [ann, first] = begin("a");
    const auto [ben, second] = begin("b");
    CHECK(first.id == second.id);
    CHECK(second.competitors->size() == 4);
    CHECK(sail(ann, first.id, 15).competitors->size() == 4);
    const auto seen = *sail(ben, first.id, 3).competitors;
    CHECK(std::ranges::find(seen, ann->mob->userId, &GroupPlayerDto::id)->score == 15);
    const auto [cat, third] = begin("c");
    CHECK(third.id == first.id);
    CHECK_FALSE(sail(ben, first.id, 15).finished);
    CHECK(sail(cat, first.id, 15).finished);
    CHECK_THROWS(sail(ann, "another", 1));
}

// A player who joins a group replaces a simulated rival who hasn't scored yet. On the last evening all rivals have scored, so new
// groups are created.
TEST_CASE("The test server puts each player who has reached the first goal into a group of the tournament") {
    GroupServer server(DateTime::Of(2022, 10, 9) + TimeSpan::FromHours(19.9));
    auto& [world, folder, players, groups] = server;
    const JsonValue events = JsonValue::Parse(groups.EventsFile());
    int cup = 0;
    for (const JsonValue& event : events["events"].Items())
        if (event["tpe"].Text() == "tournament" && DateTime::Parse(event["start"].Text()) < world.Now() &&
            world.Now() < DateTime::Parse(event["pass"].Text()))
            cup = event["id"].Integer();
    std::set<std::string> assigned;
    for (const char* device : {"a", "b", "c"}) {
        InitReq login;
        login.auth = GroupServer::AuthOf(device, "");
        login.progress = SignedDataDto<std::string>(fmt::format(R"({{"tournaments":{{"active":[{{"id":{},"score":900}}]}}}})", cup));
        const std::string userId = players.OnInit(login).userId;
        for (int save = 0; save < 2; ++save) groups.AssignTournaments(userId);
        const auto commands = SignedDataUtils::GetIfDefinedAndValid(players.OnInit(login).payload)->commands;
        REQUIRE(commands.size() == 1);
        TntGroupReq request;
        request.groupId = std::to_string(commands[0]["data"]["groupId"].Integer());
        const auto scores = *groups.OnTournamentScores(request).scores;
        CHECK(scores.size() == 50);
        CHECK(*scores.Find(userId) == 900);
        assigned.insert(request.groupId);
    }
    CHECK(assigned.size() > 1);
}
