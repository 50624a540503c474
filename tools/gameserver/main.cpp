#include <cmath>
#include <csignal>
#include <deque>
#include <httplib.h>
#include <regex>
#include <thread>
#include "commands/core/CommandContext.h"
#include "engine/Device.h"
#include "engine/draw/Texture.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRead.h"
#include "foundation/encoding/Signature.h"
#include "leveldrawing/LevelStore.h"
#include "tools/Help.h"
#include "tools/gameserver/Groups.h"
#include "tools/gameserver/OfferDesk.h"
#include "tools/gameserver/ReportDesk.h"

// A game server for tests, which only this machine can reach:
//
//     gameserver --port 8085 --data build/server
//
// The folder of --data stores the players. What games report to the analytics service is written to reports.jsonl in this folder,
// and what they report to the offers service to offers.jsonl, one report per line: grep levelWin build/server/reports.jsonl
//
// The server sends the live events of the game's own calendar. With --events FILE it sends the events of this file instead;
// "./run calendar file" prints such a file. Players are put into groups for competitions, so two games that are started side by
// side meet in one race.
//
// With --page FOLDER the server also serves the game's web page, which "./run --web FOLDER" has written there.
//
// Besides the requests of the game, the server handles these:
//     /test/next   {"status": 502}                      the next request (with a "path": to that path) fails with this status,
//                  {"cut": true}                        the connection breaks in the middle of the reply,
//                  {"late": 2.5}                        the reply is 2.5 seconds late, or
//                  {"signature": "wrong"}               its payload has this signature, or
//                  {"body": "{}"}                       this is the reply
//     /test/offer  {"marker": "endGame", "offer": {...}}        is sent at the next such moment, instead of one from offers.json
//     /test/profile {"avgGrossUsd": 7.5, "maxGrossUsd": 20, "lastPurchaseDate": "2026-05-01T12:00:00Z"}      what every player has spent
//     /test/requests                                    the number of requests to each path
//     /test/logout                                      every level designer has to log in again
//     /test/push   {"userId": "100001", "id": "c1", "name": "rewardItems", "data": {"coin": 5}}
//
// Each save contains the player's new state and a journal of the changes that led to it. The server applies the journal to the
// previous state. If the result ever differs from the new state, the server's exit code is 1.

struct Trouble {
    std::string path; // empty: any path
    int status = 0;
    bool cut = false;
    double late = 0; // seconds
    std::string signature;
    std::optional<std::string> body;
    FIELDS(path, status, cut, late, signature, body)
};

static httplib::Server server;

// Draws a face in colours that depend on `number`, so that players have different faces.
static std::string DrawFace(int number) {
    Pixels face(128, 128);
    for (int y = 0; y < 128; ++y) {
        for (int x = 0; x < 128; ++x) {
            const bool isHead = std::hypot(x - 64, y - 72) < 44, isEye = std::hypot(std::abs(x - 64) - 16, y - 66) < 5;
            for (int i = 0; i < 3; ++i) {
                const int ground = 90 + number * (37 + 22 * i) % 150, head = 230 - 20 * i - number % 5 * 25;
                face.At(x, y)[i] = static_cast<uint8_t>(isEye ? 40 : isHead ? head : ground);
            }
            face.At(x, y)[3] = 255;
        }
    }
    return EncodeJpg(face);
}

// The page contains the player's id. A cookie stores this id, so that a browser has the same player at each visit.
static void ServePage(const std::string& folder) {
    server.set_mount_point("/", folder);
    server.set_file_request_handler([](const httplib::Request& http, httplib::Response& response) {
        // A file whose name contains a hash never changes, so browsers may keep it. Others, such as the terms of use, may change.
        const bool hasHash = std::regex_search(http.path, std::regex("-[0-9a-f]{8}"));
        response.set_header("Cache-Control", hasHash ? "public, max-age=31536000, immutable" : "no-cache");
    });
    server.set_pre_routing_handler([folder](const httplib::Request& http, httplib::Response& response) {
        const std::string origin = http.get_header_value("Origin");
        // Refuses requests from the pages of other sites.
        if (!origin.empty() && !origin.ends_with("://" + http.get_header_value("Host"))) {
            response.status = 403;
            return httplib::Server::HandlerResponse::Handled;
        }
        if (http.path != "/" && http.path != "/index.html") return httplib::Server::HandlerResponse::Unhandled;
        std::smatch known;
        const std::string cookies = http.get_header_value("Cookie"), address = "http://" + http.get_header_value("Host");
        const std::string userId = std::regex_search(cookies, known, std::regex("player=(\\d+)"))
                                       ? known[1].str()
                                       : std::to_string(ServerTime::GetTimeUnixMillis());
        const JsonValue launch = JsonValue::Object(
            {{"platform", "qv"},
             {"syncServerBaseUrl", address},
             {"qv", JsonValue::Object(
                        {{"userId", userId}, {"sessionId", "page"}, {"sig", ProgressSignature::Sign(userId)}, {"hasProgress", true}})}});
        std::string page = Files::ReadOrFail(folder + "/index.html");
        // Replaces the text between `mark` and the next tag. A "<" in `value` is escaped, because it would begin a tag.
        auto fill = [&](const std::string& mark, const std::string& value) {
            page.replace(page.find(mark) + mark.size(), page.find('<', page.find(mark)) - page.find(mark) - mark.size(),
                         std::regex_replace(value, std::regex("<"), "\\u003c"));
        };
        // The page of a social network already contains launch data with the player's id, which must stay.
        const bool isInNetwork = !page.contains("id=\"launch\">null");
        if (!isInNetwork) fill("id=\"launch\">", launch.ToText());
        fill("id=\"options\">", JsonValue::Array({"--server", address}).ToText());
        response.set_header("Set-Cookie", "player=" + userId + "; Max-Age=31536000; HttpOnly; SameSite=Strict");
        response.set_header("Cache-Control", "no-cache");
        response.set_content(page, "text/html; charset=utf-8");
        return httplib::Server::HandlerResponse::Handled;
    });
}

class GameServer {
public:
    GameServer(const std::string& folder, std::string eventsFile)
        : players(folder),
          groups(players, folder, std::move(eventsFile)),
          reports(folder, "reports"),
          offers(folder, "offers"),
          levels(folder + "/levels") {
        players.onSaved = [this](const std::string& userId) { groups.AssignTournaments(userId); };
        Answer<InitReq>("/init", [this](const InitReq& request) { return players.OnInit(request); });
        Answer<SaveReq>("/save", [this](const SaveReq& request) { return players.OnSave(request); });
        Answer<TntGroupReq>("/tnt-group-scores", [this](const TntGroupReq& request) { return groups.OnTournamentScores(request); });
        Answer<TntGroupReq>("/tnt-group-players", [this](const TntGroupReq& request) { return groups.OnTournamentPlayers(request); });
        for (const char* kind : {"boat-race", "rainbow-rush", "raining-hearts"}) {
            Answer<GroupInitReq>(fmt::format("/competition/init/{}", kind),
                                 [this, kind](const GroupInitReq& request) { return groups.OnInit(kind, request); });
        }
        Answer<GroupScoresReq>("/competition/update/(.+)",
                               [this](const GroupScoresReq& request, const std::string& id) { return groups.OnUpdate(id, request); });
        Answer<TrackDataReq>("/competition/track/(.+)", [](const TrackDataReq&) { return TrackDataResp(); });
        for (const char* path : {"/events.json", "/events-dev.json"}) {
            server.Get(path, [this](const httplib::Request& http, auto& response) {
                const auto guard = Begin(http);
                response.set_content(groups.EventsFile(), json);
            });
        }
        OnPost("/api/v1/push", [this](const httplib::Request& http, const Trouble&) {
            reports.Take(JsonValue::Parse(http.body)["events"].Items(), {});
            return std::string("{}");
        });
        OnPost("/zq/v1/process_events", [this](const httplib::Request& http, const Trouble&) {
            if (http.get_header_value("X-QUORVEL-SIGNATURE") != Sign(offersKey, http.body)) throw ArgumentError("signature");
            const JsonValue body = JsonValue::Parse(http.body);
            const JsonValue *events = body.Find("events"), *marker = body.Find("gameplayMarkerData");
            offers.Take(events ? events->Items() : std::vector<JsonValue>(), marker ? *marker : JsonValue());
            JsonValue answer = JsonValue::Object({{"testStatus", "none"}});
            const JsonValue offer =
                marker ? offered.Answer((*marker)["playerId"].Text(), (*marker)["marker"].Text(), ServerTime::GetTimeUnixSeconds())
                       : JsonValue();
            if (!offer.IsNull()) answer["offer"] = offer;
            return answer.ToText();
        });
        server.Get("/api/v1/app/zq/user/[^/]+/lifetime", [this](const auto&, auto& response) {
            std::lock_guard guard(lock);
            response.set_content(profile, json);
        });
        server.Get(R"(/avatars/(?:fe)?male/(\d{4})\.jpg)",
                   [](const auto& http, auto& response) { response.set_content(DrawFace(std::stoi(http.matches[1])), "image/jpeg"); });
        Answer<InstantGamesAuthReq>("/api/v1/instant-games/auth", [](const InstantGamesAuthReq& request) {
            return InstantGamesAuthResp{"test " + request.signedPlayerInfo}; // gives each player a save of their own
        });
        server.Post("/api/v1/instant-games/payment", [](const auto&, auto& response) { response.set_content(R"({"results":[]})", json); });
        server.Post(R"(/api/v1/\w+/init-payment)",
                    [](const auto&, auto& response) { response.set_content(R"({"token":"test","isSandbox":true})", json); });

        server.Get("/test/requests", [this](const auto&, auto& response) {
            std::lock_guard guard(lock);
            response.set_content(requests.ToText(), json);
        });
        auto level = [this](const httplib::Request& http, httplib::Response& response) { AnswerDesigner(http, response); };
        for (const char* path : {"/auth", "/level-query", "/level", "/v2/game-stat-log"}) server.Post(path, level);
        for (const char* path : {R"(/project/\d+)", "/level/.+", "/picture/.+"}) server.Get(path, level);
        Test("/test/logout", [this](const JsonValue&) { levels.EndLogins(); });

        Test("/test/offer", [this](const JsonValue& body) { offered.Set(body["marker"].Text(), body["offer"]); });
        Test("/test/profile", [this](const JsonValue& body) { profile = body.ToText(); });
        Test("/test/next", [this](const JsonValue& body) { ReadJson(body, troubles.emplace_back()); });
        Test("/test/push", [this](const JsonValue& body) {
            ServerCommandDto command;
            ReadJson(body, command);
            players.Push(body["userId"].Text(), command);
        });
        server.set_exception_handler([](const auto&, auto& response, std::exception_ptr error) {
            response.status = 400;
            response.set_content(MessageOf(error), "text/plain");
            try {
                std::rethrow_exception(error);
            } catch (const OutdatedSave&) {
                response.status = 409;
            } catch (...) {}
        });
    }
    Players players;
    Groups groups;

private:
    static constexpr const char* json = "application/json";

    template<class Request, class Handler> void Answer(const std::string& path, Handler handler) {
        OnPost(path, [handler](const httplib::Request& http, const Trouble& trouble) {
            Request request;
            ReadJsonText(http.body, request);
            auto answer = [&] {
                if constexpr (std::is_invocable_v<Handler, const Request&>) return handler(request);
                else // this handler also receives a part of the address
                    return handler(request, http.matches[1].str());
            }();
            if constexpr (requires { answer.payload; }) {
                if (!trouble.signature.empty() && answer.payload) answer.payload->s = trouble.signature;
            }
            return WriteJsonText(answer, JsonProfile::withNulls);
        });
    }
    // Handles one request at a time. Scripted players send their own time (tests/helpers/PatientWeb.h); for all others, this machine's time
    // counts.
    std::unique_lock<std::mutex> Begin(const httplib::Request& http) {
        std::unique_lock guard(lock);
        ServerTime::SetTime(http.has_header("X-Player-Time") ? std::stoll(http.get_header_value("X-Player-Time"))
                                                             : DateTime(Device::UtcTicks()).ToUnixMillis());
        return guard;
    }
    template<class Handler> void OnPost(const std::string& path, Handler handler) {
        server.Post(path, [this, handler](const httplib::Request& http, httplib::Response& response) {
            Trouble trouble;
            std::string text;
            {
                const auto guard = Begin(http);
                requests[http.path] = requests[http.path].IsNull() ? 1 : requests[http.path].Integer() + 1;
                trouble = TroubleAt(http.path);
                if (trouble.status) {
                    response.status = trouble.status;
                    return;
                }
                text = trouble.body ? *trouble.body : handler(http, trouble);
            }
            std::this_thread::sleep_for(std::chrono::duration<double>(trouble.late));
            if (trouble.cut) { // sends half of the text and closes the connection
                response.set_content_provider(text.size(), json, [text](size_t, size_t, httplib::DataSink& sink) {
                    sink.write(text.data(), text.size() / 2);
                    return false;
                });
            } else {
                response.set_content(text, json);
            }
        });
    }
    void AnswerDesigner(const httplib::Request& http, httplib::Response& response) {
        std::unique_lock guard(lock);
        const Trouble trouble = TroubleAt(http.path.substr(0, http.path.find('/', 1)));
        if (trouble.late > 0) {
            guard.unlock();
            std::this_thread::sleep_for(std::chrono::duration<double>(trouble.late));
            guard.lock();
        }
        if (trouble.status) {
            response.status = trouble.status;
            response.set_content(trouble.body.value_or("not now"), "text/plain");
            return;
        }
        WebReply reply = levels.Answer({.method = http.method,
                                        .url = http.path,
                                        .headers = {{"Authorization", http.get_header_value("Authorization")}},
                                        .body = http.body});
        if (trouble.body) reply.body = *trouble.body;
        response.status = static_cast<int>(reply.status);
        if (!trouble.cut) return response.set_content(reply.body, reply.body.starts_with("{") ? json : "application/octet-stream");
        response.set_content_provider(reply.body.size(), json, [text = reply.body](size_t, size_t, httplib::DataSink& sink) {
            sink.write(text.data(), text.size() / 2);
            return false;
        });
    }
    Trouble TroubleAt(const std::string& path) {
        const auto next = std::ranges::find_if(troubles, [&](const Trouble& one) { return one.path.empty() || one.path == path; });
        if (next == troubles.end()) return {};
        Trouble trouble = *next;
        troubles.erase(next);
        return trouble;
    }
    template<class Handler> void Test(const char* path, Handler handler) {
        server.Post(path, [this, handler](const httplib::Request& http, httplib::Response&) {
            std::lock_guard guard(lock);
            handler(JsonValue::Parse(http.body));
        });
    }

    ReportDesk reports, offers;
    OfferDesk offered;
    std::string profile = R"({"avgGrossUsd":0,"maxGrossUsd":0,"lastPurchaseDate":null})";
    LevelStore levels;
    const std::string offersKey = BytesOfHex("000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f");
    std::mutex lock;
    std::deque<Trouble> troubles;
    JsonValue requests = JsonValue::Object(); // path → number of requests
};

int main(int count, char** values) {
    static constexpr const char* usage = "gameserver --data FOLDER [--port NUMBER] [--events FILE] [--page FOLDER]\n";
    if (PrintedHelp(count, values, usage)) return 0;
    int port = 0;                  // 0: any free port
    bool isKnown = count % 2 == 1; // an odd count: the program's name, then each option with its value
    std::string folder, eventsFile, page;
    for (int i = 1; i + 1 < count; i += 2) {
        std::string name = values[i];
        if (name == "--port") port = std::atoi(values[i + 1]);
        else if (name == "--data") folder = values[i + 1];
        else if (name == "--events") eventsFile = values[i + 1];
        else if (name == "--page") page = values[i + 1];
        else isKnown = false;
    }
    if (folder.empty() || !isKnown) {
        std::fputs(usage, stderr);
        return 2;
    }
    try {
        EngineLog::SetPrinting(false);
        GameServer game(folder, eventsFile);
        if (!page.empty()) ServePage(page);
        const char* address = "127.0.0.1";
        // By default, the library shares a port that is taken. SO_REUSEADDR only allows an immediate restart.
        server.set_socket_options([](socket_t socket) {
            const int on = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        });
        if (port == 0) port = server.bind_to_any_port(address);
        else if (!server.bind_to_port(address, port)) throw IoError(fmt::format("Port {} is taken", port));
        fmt::print("gameserver: http://{}:{}, {} players\n", address, port, game.players.Count());
        std::fflush(stdout);
        for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { server.stop(); });
        server.listen_after_bind();
        return game.players.FoundDifferences() ? 1 : 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "gameserver: {}\n", error.what());
        return 1;
    }
}
