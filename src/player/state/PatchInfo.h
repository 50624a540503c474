#pragma once
#include "player/state/PlayerDto.h"

// The journal of changes that commands made and the game server hasn't acknowledged yet. src/commands writes it.

// Apart from its snapshot, an entry never changes. So its JSON is written once and kept, and even a thousand entries hardly slow down
// saving.
class PlayerPatch {
public:
    explicit PlayerPatch(const PlayerPatchDto& dto);
    explicit PlayerPatch(JsonRaw json); // throws a JsonError if `json` isn't a valid entry

    int64_t Id() const { return id; }
    const JsonRaw& Json() const { return json; }
    PlayerPatchDto Read() const;
    size_t SnapshotSize() const { return json.text.size() - plainSize; } // in bytes of JSON; 0 without a snapshot
    void SetSnapshot(std::string_view snapshot);
    void DropSnapshot();

private:
    int64_t id = 0;
    JsonRaw json;
    size_t plainSize = 0; // length of the JSON without the snapshot, which is the last part
};

struct PlayerPatchInfo {
    std::vector<PlayerPatch> patches; // oldest first
    int skippedPatchesCount = 0;      // how many entries were dropped before the server received them

    PlayerPatchInfo() = default;
    explicit PlayerPatchInfo(const PlayerPatchInfoDto& dto);
    PlayerPatchInfoDto ToDto() const;
};
