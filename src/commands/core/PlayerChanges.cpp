#include "commands/core/PlayerChanges.h"
#include "engine/Clock.h"
#include "foundation/Requirements.h"

Player& PlayerChanges::Writable() { return game.playerProxy.GetForCommand(PlayerWriteKey()); }

void PlayerChanges::BeginJournal(bool hasServer) {
    next.reset();
    journal.emplace(game.platform, game.player(), hasServer);
    timeCountedUntil = static_cast<int64_t>(Clock::RealTime());
}

void PlayerChanges::Run(const CommandRun& command) {
    Requirements::Require(journal.has_value(), "A command ran before the player was loaded");
    Player& player = Writable();
    journal->DoPatchAware(player, command, [&] {
        // Play time isn't measured with the device's date: setting the date ahead by a week would count as a week of play.
        const int64_t now = static_cast<int64_t>(Clock::RealTime());
        player.timeInGame += static_cast<int>(now - std::exchange(timeCountedUntil, now));
        command.execute(game, player);
    });
}

void PlayerChanges::InOneSave(const std::function<void()>& runCommands) {
    ++openGroups;
    std::exception_ptr error;
    try {
        runCommands();
    } catch (...) {
        error = std::current_exception(); // if a command throws, the changes of earlier commands are still saved
    }
    if (--openGroups == 0 && groupNeedsSave) Write(*std::exchange(groupNeedsSave, std::nullopt), false);
    if (error) std::rethrow_exception(error);
}

void PlayerChanges::SaveAfterCommand(bool syncToServer) {
    if (openGroups > 0) groupNeedsSave = groupNeedsSave.value_or(false) || syncToServer;
    else Write(syncToServer, false);
}

void PlayerChanges::Save(bool syncToServer, bool forceSync) {
    Requirements::Require(journal.has_value(), "Save was called before the player was loaded");
    journal->NoteTheRest(Writable());
    Write(syncToServer, forceSync);
}

bool PlayerChanges::ResetPlayer() {
    Requirements::Require(journal.has_value(), "ResetPlayer was called before the player was loaded");
    journal->NoteTheRest(Writable());
    auto fresh = std::make_unique<Player>(game.platform, game.player().userId);
    fresh->patchInfo = game.player().patchInfo;
    PlayerPatchManager onward = *journal; // a copy that also records the changes from the old state to the new one
    onward.NoteTheRest(*fresh, "ResetPlayer");
    onward.CompleteForSave(*fresh);
    if (!save.Replace(*fresh)) return false;
    next = std::move(fresh);
    return true;
}

void PlayerChanges::Write(bool syncToServer, bool forceSync) {
    ++latestState;
    if (next) return;
    journal->CompleteForSave(Writable());
    save.SavePlayerProgress(game.player(), syncToServer, forceSync);
    if (!save.NeedsAnotherTry()) {
        writtenState = latestState;
    } else if (!willTryAgain) {
        willTryAgain = true;
        Invoke(PlayerSave::secondsBetweenTries, [this] {
            willTryAgain = false;
            if (save.NeedsAnotherTry()) Save();
        });
    }
}

void PlayerChanges::AfterSuccessfulSync(int64_t lastPatchId, int skippedPatchesCount) {
    if (journal) journal->AfterSuccessfulSync(next ? *next : Writable(), lastPatchId, skippedPatchesCount);
}
