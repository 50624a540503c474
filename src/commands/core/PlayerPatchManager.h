#pragma once
#include "commands/core/Command.h"

// The journal: one entry for each command that changed something, with the difference as RFC 6902 operations. The entries
// live in the player's own state until the game server has them, so that no change is ever lost or sent twice.
//
// An entry holds all that has changed since the one before it, whoever changed it. Where no game server is set there are none, but
// the state says that it owes them: a server named later gets the whole of it.

class PlayerPatchManager {
public:
    static constexpr size_t PatchNumberLimit = 1000;   // waiting entries; then the oldest gives way and is counted
    static constexpr size_t snapshotLimit = 256 * 1024;            // bytes of all snapshots together

    PlayerPatchManager(const Platform& platform, const Player& player, bool hasServer);

    void DoPatchAware(Player& player, const CommandRun& command, const std::function<void()>& action);
    void NoteTheRest(Player& player, std::string_view command = "Save");           // what stands in no entry yet
    void CompleteForSave(Player& player);              // adds the snapshot that the last entry is owed
    void AfterSuccessfulSync(Player& player, int64_t lastPatchId, int skippedPatchesCount);

    // One entry with the whole state takes the place of all that wait: they don't lead here from what the server has.
    static void BeginWithWholeState(const Platform& platform, Player& player);

    // The state without what every command changes: the journal itself, play time and last visit.
    static PlayerDto GetPlayerForPatchDto(const Player& player);

private:
    void TakeSnapshot(Player& player);
    void Note(Player& player, std::string_view command, const CommandArgs& args, bool needsSnapshot);

    const Platform& platform;
    bool hasServer;
    PlayerDto noted;                                   // the state as of the last entry
    bool owesSnapshot = false;
    uint32_t patchCount = 0;                           // since the player was loaded
    int64_t previousPatchId = 0;
};
