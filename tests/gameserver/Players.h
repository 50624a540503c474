#pragma once
#include <functional>
#include <map>
#include <mutex>
#include "commands/sync/SyncRecords.h"
#include "foundation/Platform.h"
#include "player/state/PlayerDto.h"

// What the test server knows: one file for each player. It trusts no save: it replays the journal on its own state and says
// where the two differ.

struct SeenEntry {                     // id and time may repeat: after a quick restart, or when a clock was corrected
    int64_t id = 0;
    int64_t parent = 0;
    int64_t ts = 0;
    FIELDS(id, parent, ts)
    friend bool operator==(const SeenEntry&, const SeenEntry&) = default;
};

struct OlderState {
    std::optional<std::string> progress;
    int seen = 0;                                      // so many entries had come by then
    FIELDS(progress, seen)
};

struct StoredPlayer {
    std::string userId;
    std::string deviceId;
    std::optional<std::string> progress;               // without the journal; none until the first save
    std::vector<SeenEntry> seen;                       // in the order in which they came
    std::vector<OlderState> older;                     // the last ones, oldest first
    std::vector<ServerCommandDto> commands;            // pushed until the player's state says that they ran
    FIELDS(userId, deviceId, progress, seen, older, commands)
};

class Players {
public:
    explicit Players(std::string folder);
    size_t Count() const { return players.size(); }
    bool FoundDifferences() const { return foundDifferences; }

    InitResp OnInit(const InitReq& request);
    SaveResp OnSave(const SaveReq& request);
    void Push(const std::string& userId, ServerCommandDto command);
    std::string WhoIs(const AuthDto& auth) const;      // the user id
    PlayerDto SaveOf(const std::string& userId) const;
    std::function<void(const std::string& userId)> onSaved = [](auto&) {};         // before the answer is made

private:
    struct Replay {
        std::vector<std::string> differences;
        int patches = 0;                               // that were new
        bool isOlder = false;                          // a save from before the one that stands here
    };
    StoredPlayer& FindOrAdd(const AuthDto& auth, bool& isNew);
    Replay Compare(const StoredPlayer& stored, const PlayerDto& save) const;
    Replay CompareWithOlder(StoredPlayer& stored, const PlayerDto& save);
    void Take(StoredPlayer& stored, PlayerDto save);
    SignedDataDto<ResponsePayloadDto> PayloadFor(StoredPlayer& stored) const;
    void Keep(const StoredPlayer& stored) const;

    Platform platform = PlatformImpl::DefaultInit();
    std::string folder;
    std::map<std::string, StoredPlayer> players;       // by user id
    bool foundDifferences = false;
};
