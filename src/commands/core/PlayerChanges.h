#pragma once
#include "commands/core/Command.h"
#include "commands/core/PlayerPatchManager.h"
#include "engine/Task.h"
#include "player/state/PlayerSave.h"

// What both command runners share: the play time before, the journal entry and the save behind each command.
class PlayerChanges : public Owner {
public:
    PlayerChanges(CommandContext& game, PlayerSave& save) : game(game), save(save) {}

    // Right after PlayerProxy::SetPlayer, each time. Commands can run from then on.
    void BeginJournal(bool hasServer = true);

    // Several commands, of both runners, in one save: a crash leaves all of them or none.
    //
    //     changes.InOneSave([&] {
    //         commands.ExecuteOrFail(ServerRewardsCommand{rewards});
    //         commands.ExecuteOrFail(ServerCommandExecuted{id});
    //     });
    void InOneSave(const std::function<void()>& runCommands);

    // A save that no command asks for. With `forceSync` the game server gets the state also when nothing waits for it.
    void Save(bool syncToServer = true, bool forceSync = false);

    // A new player under the same id takes over the save, and the next start plays him, whatever comes until then: this run
    // goes on with the old one, but nothing of it is kept any more. False: the disk refused, and all is as it was.
    bool ResetPlayer();
    const Player& Kept() const { return next ? *next : game.player(); }            // who is played after a restart

    // Each save has a number. A state is safe once its save is on the disk: the next start will find it.
    int LatestState() const { return latestState; }
    bool IsSafe(int state) const { return writtenState >= state; }

    // The game server has stored the state with these entries.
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
    int64_t timeCountedUntil = 0;                                  // whole seconds since the start of the program
    std::unique_ptr<Player> next;                                  // after a reset
    int latestState = 0, writtenState = 0;
    int openGroups = 0;
    std::optional<bool> groupNeedsSave;                            // holds whether to sync
    bool willTryAgain = false;
};
