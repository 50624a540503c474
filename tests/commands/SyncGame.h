#pragma once
#include "commands/families/Bonuses.h"
#include "commands/sync/SyncProgressManager.h"
#include "tests/commands/TestGame.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/WithSettings.h"

inline const std::string server = "https://game";

// The game from its start on, with a server whose replies the test decides.
struct SyncGame : TestGame {
    SyncGame() {
        GameSettings::Set({.version = {2, 0, 0}, .gameServer = server});
        save.syncPlayerProgress = {};
    }

    void SaveLocally(const std::string& json) { FileUtils::WriteAllText((folder.path / "PlayerProgress").string(), json); }
    void Init(InitResp answer) {
        answer.time = answer.time ? answer.time : startSeconds * 1000;
        web.On("POST " + server + "/init", {.body = WriteJsonText(answer, JsonProfile::withNulls)});
    }
    // Sets the reply to each start. The test may change `answer` between two starts. `answer` must exist as long as the game.
    void InitEachTime(InitResp& answer) {
        answer.time = startSeconds * 1000;
        web.On("POST " + server + "/init", [&answer](const WebRequest&) {
            ++answer.time;
            return WebReply{WebResult::success, 200, "", WriteJsonText(answer, JsonProfile::withNulls)};
        });
    }
    // Adds a server reply for when the game sends its progress. The replies are used in order, and the last one is repeated.
    // The server's time advances with each reply.
    void SaveAnswer(const std::string& body, float delay = 0) {
        web.On(
            "POST " + server + "/save",
            [this, body](const WebRequest&) {
                std::string now = body;
                if (const size_t time = now.find("1700000000000"); time != now.npos)
                    now.replace(time, 13, std::to_string(startSeconds * 1000 + ++answers));
                return WebReply{WebResult::success, 200, "", now};
            },
            delay);
    }

    // Starts the game and returns the result: who plays, with how many coins.
    std::string Start() {
        sync.emplace(platform, folder.Text(), save, http);
        std::optional<InitialLoad> load;
        auto loadPlayer = [](SyncProgressManager& from, std::optional<InitialLoad>& to) -> Task<> {
            to = co_await from.InitialLoadPlayer();
        };
        owner.Start(loadPlayer(*sync, load));
        for (int i = 0; i < 100 && !load; ++i) Pass(1);
        REQUIRE(load);
        if (auto* error = std::get_if<InitialLoadError>(&*load))
            return fmt::format("{}: {}", error->isNetworkError ? "network" : "error", error->message);
        auto& result = std::get<InitialLoadResult>(*load);
        data = result.data;
        if (!result.player) return "update first";
        if (result.servers) { // the server has other progress: the player chooses this device's
            ++questions;
            sync->ChooseLocalPlayer(result);
        }
        std::string text =
            fmt::format("{}{} with {}", result.firstStart ? "new " : "", result.player->userId, result.player->items.GetCoins());
        Load(std::move(result.player));
        changes.BeginJournal(sync->HasServer());
        sync->SetApp(game, commands, changes);
        return text;
    }
    void Earn(int coins) { commands.ExecuteOrFail(TransferRewardsCommand({ItemReward::Coins(coins)}, StatRewardType::levelWin)); }
    void EarnTwice() { // with enough time for a save after each
        for (int i = 0; i < 2; ++i) Earn(1), Pass(2);
    }
    JsonValue Sent(size_t index) const { return JsonValue::Parse(JsonValue::Parse(web.requests.at(index).body)["progress"].Text()); }
    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (const WebRequest& request : web.requests) paths.push_back(request.url.substr(server.size()));
        return paths;
    }

    const WithSettings settings;
    FakeWeb web;
    int answers = 0, questions = 0;
    HttpClient http{folder.Text()};
    Owner owner;
    std::optional<InitLoadData> data;
    std::optional<SyncProgressManager> sync;
};

inline const std::string mine = R"({"userId":"100001","language":"en","items":[{"id":"coin","count":7}]})";
inline const std::string theirs = R"({"userId":"x","language":"en","items":[{"id":"coin","count":99}],"lives":{}})";
inline const std::string taken = R"({"time":1700000000000})";
using Paths = std::vector<std::string>;
