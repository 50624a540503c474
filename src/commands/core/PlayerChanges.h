#pragma once
#include "commands/core/Command.h"
#include "commands/core/PlayerPatchManager.h"
#include "engine/Task.h"
#include "player/state/PlayerSave.h"

// Does what both command runners need: counts the play time before each command, and writes the journal entry and the save after it.
class PlayerChanges : public Owner {
public:
    PlayerChanges(CommandContext& game, PlayerSave& save) : game(game), save(save) {}

    // Must be called right after each PlayerProxy::SetPlayer. Commands can run from then on.
    void BeginJournal(bool hasServer = true);

    // Runs several commands (CommandsModule or CommandsOldModule) with one save: a crash loses all of them or none.
    //
    //     changes.InOneSave([&] {
    //         commands.ExecuteOrFail(ServerRewardsCommand{rewards});
    //         commands.ExecuteOrFail(ServerCommandExecuted{id});
    //     });
    void InOneSave(const std::function<void()>& runCommands);

    // Saves without a command. With `forceSync` the game server receives the state even if nothing is waiting to be sent.
    void Save(bool syncToServer = true, bool forceSync = false);

    // Replaces the save by a new player with the same id, who is loaded at the next start. This run continues with the old player,
    // but its changes are no longer saved. Returns false if the file can't be written; then nothing has changed.
    bool ResetPlayer();
    const Player& Kept() const { return next ? *next : game.player(); } // the player that the next start will load

    // Each save has a number. A state is safe as soon as its save is on the disk, because the next start will find it there.
    int LatestState() const { return latestState; }
    bool IsSafe(int state) const { return writtenState >= state; }

    // Called when the game server has stored the state with the journal's entries up to `lastPatchId`.
    void AfterSuccessfulSync(int64_t lastPatchId, int skippedPatchesCount);

private:
    friend class CommandsModule;
    friend class CommandsOldModule;
    void Run(const CommandRun& command);
    void SaveAfterCommand(bool syncToServer);
    void Write(bool syncToServer, bool forceSync);
    Player& Writable();

    CommandContext& game;
    PlayerSave& save;
    std::optional<PlayerPatchManager> journal;
    int64_t timeCountedUntil = 0; // play time is counted up to this Clock::RealTime()
    std::unique_ptr<Player> next; // the new player after a reset
    int latestState = 0, writtenState = 0;
    int openGroups = 0;
    std::optional<bool> groupNeedsSave; // set if InOneSave has to save; true: to the server, too
    bool willTryAgain = false;
};
