#pragma once
#include <functional>
#include <map>
#include <mutex>
#include <fmt/format.h>
#include "commands/sync/SyncRecords.h"
#include "foundation/Platform.h"
#include "player/state/PlayerDto.h"

// The test server's data about each player. The server trusts no save: it replays the journal on its own copy of the state and
// prints where the result differs from the save.

struct OutdatedSave : Error { // another device has saved a newer state; sent as status 409
    using Error::Error;
};

// Identifies a journal entry. One member isn't enough, because ids and times may repeat: after a quick restart, or when a clock
// was corrected.
struct SeenEntry {
    int64_t id = 0;
    int64_t parent = 0;
    int64_t ts = 0;
    FIELDS(id, parent, ts)
    friend bool operator==(const SeenEntry&, const SeenEntry&) = default;
};

struct PushedCommand {
    ServerCommandDto command;
    // Revision of the first save that was made after the game had run the command. 0: the command must be sent, possibly again.
    int64_t ranBy = 0;
    FIELDS(command, ranBy)
};

struct StoredPlayer {
    std::string userId;
    std::string deviceId;
    std::optional<std::string> progress; // the last accepted save, as JSON; none at first
    int64_t revision = 0;                // raised with each change of `progress`
    int steps = 0;                       // the length of `history`
    std::vector<PushedCommand> commands;
    FIELDS(userId, deviceId, progress, revision, steps, commands)

    // The newest journal entries that led to `progress`. They are in a separate file, to which each save appends.
    std::vector<SeenEntry> history;
};

class Players {
public:
    explicit Players(std::string folder);
    size_t Count() const { return players.size(); }
    bool FoundDifferences() const { return foundDifferences; }

    InitResp OnInit(const InitReq& request);
    SaveResp OnSave(const SaveReq& request);
    void Push(const std::string& userId, ServerCommandDto command);
    std::string WhoIs(const AuthDto& auth) const; // the user id
    PlayerDto SaveOf(const std::string& userId) const;
    std::function<void(const std::string& userId)> onSaved = [](auto&) {}; // called before the reply is made

private:
    struct Replay {
        std::vector<PlayerPatchDto> unseen;
        std::vector<std::string> differences;
        bool isStepByStep = true; // true: no entry of the journal is missing
        bool isOlder = false;     // the save is older than the stored state
    };
    StoredPlayer& FindOrAdd(const AuthDto& auth, bool& isNew);
    Replay Compare(const StoredPlayer& stored, const PlayerDto& save) const;
    void Take(StoredPlayer& stored, PlayerDto save, const Replay& replay) const;
    void ReadHistory(StoredPlayer& stored) const;
    void WriteHistory(const StoredPlayer& stored) const;
    std::string FileOf(const StoredPlayer& stored, std::string_view ending) const {
        return fmt::format("{}/{}.{}", folder, stored.userId, ending);
    }
    SignedDataDto<ResponsePayloadDto> PayloadFor(StoredPlayer& stored) const;
    void Keep(const StoredPlayer& stored) const;

    Platform platform = PlatformImpl::DefaultInit();
    std::string folder;
    std::map<std::string, StoredPlayer> players; // by user id
    bool foundDifferences = false;
};
