#pragma once
#include "commands/core/Command.h"
#include "commands/core/PlayerPatchManager.h"
#include "engine/Task.h"
#include "player/state/PlayerSave.h"

// What both command runners share: the journal entry and the save behind each command.
class PlayerChanges : public Owner {
public:
    PlayerChanges(CommandContext& game, PlayerSave& save) : game(game), save(save) {}

    // Right after PlayerProxy::SetPlayer, each time. Commands can run from then on.
    void BeginJournal();
    double JournalBegan() const { return journalBegan; }           // by the engine's real time, in seconds

    // Several commands, of both runners, in one save: a crash leaves all of them or none.
    //
    //     changes.InOneSave([&] {
    //         commands.ExecuteOrFail(ServerRewardsCommand{rewards});
    //         commands.ExecuteOrFail(ServerCommandExecuted{id});
    //     });
    void InOneSave(const std::function<void()>& runCommands);

    // A save that no command asks for. With `forceSync` the game server gets the state also when nothing waits for it.
    void Save(bool syncToServer = true, bool forceSync = false);

    // The game server has stored the state with these entries.
    void AfterSuccessfulSync(int64_t lastPatchId, int skippedPatchesCount);

private:
    friend class CommandsModule;
    friend class CommandsOldModule;
    // `countTime` writes the play time; then the command runs.
    void Run(const CommandRun& command, const std::function<void(Player&)>& countTime);
    void SaveAfterCommand(bool syncToServer);
    void Write(bool syncToServer, bool forceSync);
    Player& Writable();

    CommandContext& game;
    PlayerSave& save;
    std::optional<PlayerPatchManager> journal;
    double journalBegan = 0;
    int openGroups = 0;
    std::optional<bool> groupNeedsSave;                            // holds whether to sync
    bool willTryAgain = false;
};
