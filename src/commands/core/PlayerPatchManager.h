#pragma once
#include "commands/core/Command.h"

// The journal: one entry for each command that changed something, with the difference as RFC 6902 operations. The entries are part
// of the player's state until the game server has received them, so that no change is lost.
//
// An entry contains everything that has changed since the previous one, even if no command changed it. Without a game server there
// are no entries. The state then notes that some are missing, so that a server added later receives the whole state.

class PlayerPatchManager {
public:
    static constexpr size_t PatchNumberLimit = 1000;    // if more entries are waiting, the oldest is dropped, but counted
    static constexpr size_t snapshotLimit = 256 * 1024; // bytes of all snapshots; above it, the oldest are dropped

    PlayerPatchManager(const Platform& platform, const Player& player, bool hasServer);

    void DoPatchAware(Player& player, const CommandRun& command, const std::function<void()>& action);
    void NoteTheRest(Player& player, std::string_view command = "Save"); // adds an entry for all changes since the last one
    void CompleteForSave(Player& player); // adds a snapshot of the whole state to the last entry, if it needs one
    void AfterSuccessfulSync(Player& player, int64_t lastPatchId, int skippedPatchesCount);

    // Replaces all waiting entries by one with the whole state. Needed if applying them to the server's state wouldn't result in
    // the current state.
    static void BeginWithWholeState(const Platform& platform, Player& player);

    // Returns the state without the parts that the journal doesn't cover: the journal itself, the play time and the last visit.
    static PlayerDto GetPlayerForPatchDto(const Player& player);

private:
    void TakeSnapshot(Player& player);
    void Note(Player& player, std::string_view command, const CommandArgs& args, bool needsSnapshot);

    const Platform& platform;
    bool hasServer;
    PlayerDto noted;            // the state after the last entry
    bool isSnapshotDue = false; // the next save adds a snapshot of the whole state to the last entry
    uint32_t patchCount = 0;    // number of entries made since the player was loaded
    int64_t previousPatchId = 0;
};
