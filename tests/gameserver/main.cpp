#include <httplib.h>
#include <csignal>
#include <deque>
#include <thread>
#include "commands/core/CommandContext.h"
#include "engine/Files.h"
#include "engine/JsonRead.h"
#include "tests/gameserver/Players.h"

// A game server for this machine only, to test against:
//
//     gameserver --port 8085 --data build/server
//
// With --events FILE it serves that file of live events (./run calendar file) at /events.json.
// Beside the game's own paths it hears
//     /test/time   {"time": 1700000000000}              its clock, in Unix milliseconds
//     /test/next   {"status": 502}                      the next answer fails: an error status,
//                  {"cut": true}                        the connection breaks in the middle,
//                  {"late": 2.5}                        it comes so many seconds late, or
//                  {"signature": "wrong"}               the payload was changed on its way
//     /test/push   {"userId": "100001", "id": "c1", "name": "rewardItems", "data": {"coin": 5}}
// It ends with code 1 when a save differed from what its journal says.

struct Trouble {
    int status = 0;
    bool cut = false;
    double late = 0;                                   // seconds
    std::string signature;
    FIELDS(status, cut, late, signature)
};

static httplib::Server server;

class GameServer {
public:
    GameServer(std::string folder) : players(std::move(folder)) {
        Answer<InitReq>("/init", [this](const InitReq& request) { return players.OnInit(request); });
        Answer<SaveReq>("/save", [this](const SaveReq& request) { return players.OnSave(request); });
        server.Post("/api/v1/instant-games/auth", [](const auto&, auto& response) { response.set_content(R"({"serverSigned":"test"})", json); });
        server.Post("/api/v1/instant-games/payment", [](const auto&, auto& response) { response.set_content(R"({"results":[]})", json); });
        server.Post(R"(/api/v1/\w+/init-payment)",
                    [](const auto&, auto& response) { response.set_content(R"({"token":"test","isSandbox":true})", json); });

        Test("/test/time", [](const JsonValue& body) { ServerTime::SetTime(body["time"].Integer()); });
        Test("/test/next", [this](const JsonValue& body) { ReadJson(body, troubles.emplace_back()); });
        Test("/test/push", [this](const JsonValue& body) {
            ServerCommandDto command;
            ReadJson(body, command);
            players.Push(body["userId"].Text(), command);
        });
        server.set_exception_handler([](const auto&, auto& response, std::exception_ptr error) {
            response.status = 400;
            response.set_content(MessageOf(error), "text/plain");
        });
    }
    Players players;

private:
    static constexpr const char* json = "application/json";

    template<class Request, class Handler> void Answer(const char* path, Handler handler) {
        server.Post(path, [this, handler](const httplib::Request& http, httplib::Response& response) {
            Trouble trouble;
            std::string text;
            {
                std::lock_guard guard(lock);
                if (!troubles.empty()) {
                    trouble = troubles.front();
                    troubles.pop_front();
                }
                if (trouble.status) {
                    response.status = trouble.status;
                    return;
                }
                Request request;
                ReadJsonText(http.body, request);
                auto answer = handler(request);
                if (!trouble.signature.empty() && answer.payload) {
                    answer.payload->s = trouble.signature;
                }
                text = WriteJsonText(answer, JsonProfile::mapper);
            }
            std::this_thread::sleep_for(std::chrono::duration<double>(trouble.late));
            if (trouble.cut) {                         // half of it, then nothing more
                response.set_content_provider(text.size(), json, [text](size_t, size_t, httplib::DataSink& sink) {
                    sink.write(text.data(), text.size() / 2);
                    return false;
                });
            } else {
                response.set_content(text, json);
            }
        });
    }
    template<class Handler> void Test(const char* path, Handler handler) {
        server.Post(path, [this, handler](const httplib::Request& http, httplib::Response&) {
            std::lock_guard guard(lock);
            handler(JsonValue::Parse(http.body));
        });
    }

    std::mutex lock;
    std::deque<Trouble> troubles;
};

int main(int count, char** values) {
    int port = 0;                                      // any free one
    std::string folder;
    for (int i = 1; i + 1 < count; i += 2) {
        std::string name = values[i];
        if (name == "--port") {
            port = std::atoi(values[i + 1]);
        } else if (name == "--data") {
            folder = values[i + 1];
        } else if (name == "--events") {
            for (const char* path : {"/events.json", "/events-dev.json"}) {
                server.Get(path, [file = std::string(values[i + 1])](const auto&, auto& response) { response.set_content(Files::ReadOrFail(file), "application/json"); });
            }
        }
    }
    if (folder.empty()) {
        fmt::print(stderr, "gameserver --data FOLDER [--port NUMBER] [--events FILE]\n");
        return 2;
    }
    try {
        EngineLog::SetPrinting(false);
        GameServer game(folder);
        const char* address = "127.0.0.1";
        if (port == 0) {
            port = server.bind_to_any_port(address);
        } else if (!server.bind_to_port(address, port)) {
            throw IoError(fmt::format("Port {} is taken", port));
        }
        fmt::print("gameserver: http://{}:{}, {} players\n", address, port, game.players.Count());
        std::fflush(stdout);
        for (int signal : {SIGINT, SIGTERM}) {
            std::signal(signal, [](int) { server.stop(); });
        }
        server.listen_after_bind();
        return game.players.FoundDifferences() ? 1 : 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "gameserver: {}\n", error.what());
        return 1;
    }
}
