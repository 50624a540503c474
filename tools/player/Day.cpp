#include <filesystem>
#include <fstream>
#include <set>
#include "commands/core/JsonPatch.h"
#include "commands/core/MigrateCommand.h"
#include "commands/families/Bonuses.h"
#include "commands/sync/SyncProgressManager.h"
#include "engine/Loop.h"
#include "foundation/CommonUtils.h"
#include "foundation/GameSettings.h"
#include "foundation/encoding/Md5.h"
#include "player/state/Constants.h"
#include "tests/helpers/PatientWeb.h"
#include "tests/helpers/TempFolder.h"
#include "tools/player/DayPlays.h"
#include "tools/player/OwnServer.h"
#include "tools/player/Subcommands.h"
#include "tools/player/TestDisk.h"

// Simulates a player who uses everything that the game offers, in random order, with the game's own command runners, journal, save and
// server connection. Only the clock is simulated: it advances with each command, and the next run continues from there.

static constexpr float frame = 0.03f;

struct DayOptions {
    std::string dir;
    std::string server;
    std::string ownServer; // folder of a test server within this process
    bool serverIsAway = false;
    int commands = 100;
    int seed = 1;
    bool trouble = false;     // the test server fails now and then
    bool announce = false;    // print each state and whether it was saved, for `player kill`
    bool diskTrouble = false; // the disk is full now and then

    // Whether this run tests another server than the project's own. Such a server must make no mistakes.
    bool TestsServer() const { return !server.empty() && ownServer.empty() && !trouble; }
};

static DayOptions Parse(const Arguments& arguments) {
    DayOptions options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        auto value = [&] { return i + 1 < arguments.size() ? arguments[++i] : throw ArgumentError(arguments[i] + " needs a value"); };
        if (arguments[i] == "--dir") {
            options.dir = value();
        } else if (arguments[i] == "--server") {
            options.server = value();
        } else if (arguments[i] == "--own-server") {
            options.ownServer = value();
            options.server = OwnServer::address;
        } else if (arguments[i] == "--server-is-away") {
            options.serverIsAway = true;
        } else if (arguments[i] == "--commands") {
            options.commands = CommonUtils::GetInt(value());
        } else if (arguments[i] == "--seed") {
            options.seed = CommonUtils::GetInt(value());
        } else if (arguments[i] == "--trouble") {
            options.trouble = true;
        } else if (arguments[i] == "--announce") {
            options.announce = true;
        } else if (arguments[i] == "--disk-trouble") {
            options.diskTrouble = true;
        } else {
            throw ArgumentError("day has no option " + arguments[i]);
        }
    }
    if (options.dir.empty()) throw ArgumentError("day needs --dir FOLDER");
    if (!options.server.empty() && !IsSafeAddress(options.server))
        throw ArgumentError("The game only uses servers with https://, and on this machine also with http://");
    return options;
}

static void Print(const std::string& line) { // flushed, because this program may be killed at any moment
    fmt::print("{}\n", line);
    std::fflush(stdout);
}

class Day : public PlayerListener, public Owner {
public:
    explicit Day(DayOptions wanted)
        : options(std::move(wanted)),
          clockFile(options.dir + "/DayClock"),
          save(options.dir, *this),
          http(options.dir) {
        GameSettings settings = GameSettings::Get();
        settings.gameServer = options.server;
        GameSettings::Set(settings);
        std::ifstream(clockFile) >> unixSeconds;
        random = SplitMix(static_cast<uint32_t>(options.seed + unixSeconds));
        StepClock();
    }

    int Play() {
        std::optional<OwnServer> ownServer;
        if (!options.ownServer.empty()) {
            ownServer.emplace(options.ownServer);
            ownServer->isAway = options.serverIsAway;
        }
        sync.emplace(platform, options.dir, save, http);
        if (options.announce) {
            save.syncPlayerProgress = [this, send = save.syncPlayerProgress](const PlayerDto& dto, bool force) {
                Print("next " + NameOf(dto));
                isSaving = true;
                send(dto, force);
            };
        }
        InitialLoadResult result = Load(*sync);
        if (result.servers) // the server has other progress, for example after a power cut
            sync->ChooseLocalPlayer(result);
        playerProxy.SetPlayer(std::move(result.player));
        changes.BeginJournal(sync->HasServer());
        sync->SetApp(game, commands, changes);
        if (options.announce) Print("loaded " + NameOf(game.player().ToDto()));

        DayPlays plays(game, commands, commandsOld, random);
        PlayOne([&] { return plays.Run(SetLastVisitTimeCommand{ServerTime::GetTimeUnixMillis()}); });
        const Version& current = GameSettings::Get().version;
        if (game.player().curClientVer < current) PlayOne([&] { return plays.Run(MigrateCommand{game.player().curClientVer, current}); });
        if (result.data) sync->ProcessResponsePayload(result.data->responsePayloadDto);
        while (done < options.commands) {
            StepClock();
            if (options.trouble) MakeTrouble();
            if (options.diskTrouble && random.NextInt(0, 20) == 0) TestDisk::SetFull(isDiskFull = !isDiskFull);
            PlayOne([&] { return plays.PlayAny(); });
            RunFor(frame * static_cast<float>(random.NextInt(0, 4)));
        }
        // Waits until the server has accepted all changes, but at most two minutes of real time. Changes that the server has
        // refused are sent again with the next save.
        auto patience = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (!options.server.empty() && !options.serverIsAway && Waiting() > 0 && std::chrono::steady_clock::now() < patience) {
            StepClock(); // the game ignores an answer with the same time as the last one
            changes.Save(true, true);
            RunUntil([&] { return Waiting() == 0; }, 3);
        }
        if (ownServer && ownServer->players.FoundDifferences())
            throw Error("The state on the server differs from the one that the journal describes");
        if (options.TestsServer()) CheckServersCopy();
        Print(fmt::format("{} commands, {} patches, {} waiting", done, patches, Waiting()));
        return 0;
    }

private:
    void OnEvent(const UIEvent&) override {}
    void OnSaveError(SaveError kind, const std::string& reason) override {
        std::string text = fmt::format("{}: {}", EnumName(kind), reason);
        if (kind != SaveError::unreadable && !options.diskTrouble) throw Error(text);
        // The game goes on: an unreadable save is kept under another name, and a full disk is a part of the simulation.
        Print(text);
    }

    // The player's state, without the fields that differ between device and server.
    static JsonValue Comparable(PlayerDto dto) {
        dto.userId.clear();
        dto.patchInfo.reset();
        dto.timeInGame = 0;
        dto.lastVisitActionDate = 0;
        return WriteJsonTree(dto, JsonProfile::plain);
    }
    static std::string NameOf(const PlayerDto& dto) { return Md5(Comparable(dto).ToText()); }

    InitialLoadResult Load(SyncProgressManager& from) {
        std::optional<InitialLoad> load;
        auto loadPlayer = [](SyncProgressManager& from, std::optional<InitialLoad>& to) -> Task<> {
            to = co_await from.InitialLoadPlayer();
        };
        Start(loadPlayer(from, load));
        RunUntil([&] { return load.has_value(); }, 60);
        if (auto* error = load ? std::get_if<InitialLoadError>(&*load) : nullptr) throw Error(error->message);
        InitialLoadResult result = std::get<InitialLoadResult>(std::move(load.value()));
        if (options.TestsServer()) {
            if (!result.data) throw Error("The server's reply to /init is missing or wrong; it needs at least \"time\" and \"userId\"");
            CheckTime(from.syncService.LastAnswers().init);
        }
        return result;
    }

    // The game sets its clock by the server. The project's own test server replies with the simulated time.
    void CheckTime(int64_t time) const {
        const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now()).time_since_epoch().count();
        constexpr int64_t tenMinutes = 600'000;
        if (std::abs(time - now) > tenMinutes && std::abs(time - unixSeconds * 1000) > tenMinutes)
            throw Error(fmt::format("The server's time is {}, but the current time in Unix milliseconds is {}", time, now));
    }

    // Starts the game in another folder, which has only these files of the player's folder.
    InitialLoadResult StartElsewhere(const std::vector<std::string>& files) {
        const TempFolder folder;
        for (const std::string& file : files) std::filesystem::copy_file(options.dir + "/" + file, folder / file);
        PlayerSave otherSave(folder.Text(), *this);
        SyncProgressManager other(platform, folder.Text(), otherSave, http);
        return Load(other);
    }

    // The server must have accepted all changes, and return them if the device has lost its save, but not to another device. It must also
    // accept a save as large as that of a device that has long been without a connection.
    void CheckServersCopy() {
        const char* hint = sync->syncService.CountsSaves() ? ". If it replies with status 409, check its \"revision\"" : "";
        if (Waiting() > 0) throw Error(fmt::format("The server hasn't accepted {} of the player's changes{}", Waiting(), hint));
        PlayerDto last = game.player().ToDto();
        ++last.timeInGame; // so that no earlier save is equal
        SaveReq large{.progress = JsonHelper::SerializeToString(last)};
        large.progress.insert(1, 1'900'000 - large.progress.size(), ' '); // at the front: a server that cuts the text off damages it
        large.signature = ProgressSignature::Sign(large.progress);
        auto saved = Start(sync->syncService.DoSave(large, 0, last.timeInGame));
        RunUntil([&] { return saved.IsDone(); }, 60);
        if (sync->syncService.LastAnswers().played != last.timeInGame)
            throw Error(fmt::format("The server refuses a save of 2 MB{}", hint));

        const InitialLoadResult again = StartElsewhere({"DeviceId", Constants::LocalUserIdFileName});
        if (again.firstStart) throw Error("The server returns no progress to a player who has lost the save");
        const auto lost = JsonPatch::Differences(Comparable(last), Comparable(again.player->ToDto()));
        if (!lost.empty()) throw Error("The progress that the server returns differs from the last save at " + lost.front());
        if (again.player->timeInGame != last.timeInGame) throw Error("The server returns an older save than the last one");
        if (!StartElsewhere({}).firstStart) throw Error("The server returns this player's progress to another player, too");
    }
    void PrintWhatWasSaved() {
        if (std::exchange(isSaving, false)) Print(save.NeedsAnotherTry() ? "refused" : "kept");
    }

    size_t Waiting() const { return game.player().patchInfo.patches.size(); }
    int64_t LastPatch() const { return Waiting() == 0 ? 0 : game.player().patchInfo.patches.back().Id(); }

    // `play` runs a command, saves the player, and returns the command's name. If saving fails, OnSaveError ends the program,
    // unless diskTrouble is set.
    template<class F> void PlayOne(F play) {
        int64_t before = LastPatch();
        std::string_view name = play();
        PrintWhatWasSaved();
        patches += LastPatch() != before;
        Print(fmt::format("done {} {}", ++done, name));
    }

    void StepClock() {
        unixSeconds += random.NextInt(1, 600);
        std::ofstream(clockFile + ".next", std::ios::trunc) << unixSeconds;
        std::filesystem::rename(clockFile + ".next", clockFile); // atomic: this program may be killed at any moment
        Device::SetUtcTicks(DateTime::FromUnixSeconds(unixSeconds).Ticks());
        ServerTime::SetTime(unixSeconds * 1000);
    }

    // Controls the test server; other servers don't have these paths.
    void SendToTestServer(const std::string& path, const std::string& body) {
        if (options.server.empty() || !options.ownServer.empty()) return;
        auto answer = Start(Web::Instance().Send({.method = "POST", .url = options.server + path, .body = body, .timeoutSeconds = 5}));
        RunUntil([&] { return answer.IsDone(); }, 10);
    }
    void MakeTrouble() {
        static constexpr const char* troubles[] = {R"({"status":500})", R"({"status":502})", R"({"cut":true})", R"({"late":0.3})",
                                                   R"({"signature":"wrong"})"};
        if (random.NextInt(0, 8) == 0) {
            const char* trouble = troubles[random.NextInt(0, std::size(troubles))];
            // The client tries three times, so some requests recover and others fail for good.
            for (int tries = random.NextInt(1, 5); tries > 0; --tries) SendToTestServer("/test/next", trouble);
        }
        if (random.NextInt(0, 20) == 0) {
            const char* data = random.NextInt(0, 3) == 0 ? R"({"coin":"many"})" : R"({"coin":1})";
            SendToTestServer("/test/push", fmt::format(R"({{"userId":"{}","id":"gift{}","name":"rewardItems","data":{}}})",
                                                       game.player().userId, unixSeconds, data));
        }
    }

    void RunFrame() {
        Clock::Step(frame);
        Loop::RunWaits();
        PrintWhatWasSaved();
    }
    void RunFor(float seconds) {
        for (double end = Clock::Time() + seconds; Clock::Time() < end;) RunFrame();
    }
    void RunUntil(const std::function<bool()>& condition, float seconds) {
        for (double end = Clock::Time() + seconds; !condition() && Clock::Time() < end;) RunFrame();
    }

    PatientWeb web;
    DayOptions options;
    std::string clockFile;
    int64_t unixSeconds = 1'700'000'000;
    SplitMix random;
    int done = 0;
    int patches = 0;
    bool isSaving = false, isDiskFull = false;

    Platform platform = PlatformImpl::DefaultInit();
    GameDataModel tables;
    DayEvents events;
    DayShop shop;
    Language language;
    Reports reports;
    PlayerSave save;
    PlayerProxy playerProxy{*this};
    CommandContext game{playerProxy, tables, events, shop, language, reports, *this, platform};
    PlayerChanges changes{game, save};
    CommandsModule commands{game, changes};
    CommandsOldModule commandsOld{game, changes};
    HttpClient http;
    std::optional<SyncProgressManager> sync;
};

int PlayDay(const Arguments& arguments) {
    DayOptions options = Parse(arguments);
    EngineLog::SetPrinting(false);
    // For developers of a game server: prints each warning and error about its answers once.
    if (options.TestsServer())
        EngineLog::SetListener([told = std::set<std::string>()](const LogLine& line) mutable {
            if (line.level != LogLevel::info && told.insert(line.text).second) std::fprintf(stderr, "%s\n", line.ToString().c_str());
        });
    return Day(options).Play();
}
