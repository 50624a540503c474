#pragma once
#include "player/state/PlayerDto.h"

// The journal of what commands changed, as far as the game server hasn't acknowledged it. src/commands writes it.

// An entry never changes once it is made, so its JSON is written once and kept: a thousand of them cost a save next to
// nothing.
class PlayerPatch {
public:
    explicit PlayerPatch(const PlayerPatchDto& dto);
    explicit PlayerPatch(JsonRaw json);                // throws a JsonError for what is no entry

    int64_t Id() const { return id; }
    const JsonRaw& Json() const { return json; }
    PlayerPatchDto Read() const;
    size_t SnapshotSize() const { return json.text.size() - plainSize; }       // in bytes of JSON; 0 without a snapshot
    void SetSnapshot(std::string_view snapshot);
    void DropSnapshot();

private:
    int64_t id = 0;
    JsonRaw json;
    size_t plainSize = 0;                              // of the text without a snapshot, which stands last
};

struct PlayerPatchInfo {
    std::vector<PlayerPatch> patches;                  // oldest first
    int skippedPatchesCount = 0;                       // dropped before the server saw them

    PlayerPatchInfo() = default;
    explicit PlayerPatchInfo(const PlayerPatchInfoDto& dto);
    PlayerPatchInfoDto ToDto() const;
};
