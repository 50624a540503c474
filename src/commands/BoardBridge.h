#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "match3/board/BoardContext.h"

// The board reads and changes the player through small interfaces of its own. These classes connect them to the real player.

class BoardPlayerBridge : public BoardPlayer {
public:
    explicit BoardPlayerBridge(const CommandContext& game, std::function<bool()> isAdmin = {}) : game(game), isAdmin(std::move(isAdmin)) {}

    int TrickCount(TrickId id) const override;
    int CampaignProgress() const override { return game.player().CampaignProgress(); }
    int LivesLeft() const override { return game.Lives().GetCurrentLivesNoInf(); }
    bool HasUnlimitedLives() const override { return game.Lives().IsUnlimitedLives(); }
    int AttemptsAtLevel(int levelNumber) const override;
    int AttemptsAtLevelOfTheDay(int eventId) const override;
    bool IsAdmin() const override { return isAdmin && isAdmin(); }
    bool HasBuilding(int buildingId) const override { return game.player().buildings.TryGetBuilding(buildingId); }

private:
    const CommandContext& game;
    std::function<bool()> isAdmin;
};

class BoardLiveEventsBridge : public BoardLiveEvents {
public:
    explicit BoardLiveEventsBridge(const CommandContext& game) : game(game) {}
    std::vector<BoardLiveEvent> Active(DateTime now, int levelNumber) const override;

private:
    const CommandContext& game;
};

class BoardCommandsBridge : public BoardCommands {
public:
    // `leaveToTown` opens the town after a level; if it is empty, nothing opens.
    BoardCommandsBridge(const CommandContext& game, PlayerChanges& changes, CommandsModule& commands, CommandsOldModule& commandsOld,
                        std::function<void()> leaveToTown = {})
        : game(game),
          changes(changes),
          commands(commands),
          commandsOld(commandsOld),
          leaveToTown(std::move(leaveToTown)) {}

    bool SpendTrick(TrickId id) override;
    void RestorePledgedLife() override;
    void StoreFirstTryAttempt(int levelNumber) override;
    void StoreWin(GameStatistics& won, int coins, bool tookLife) override;
    void LeaveToTown(const GameStatistics&) override {
        if (leaveToTown) leaveToTown();
    }

    const std::vector<Reward>& WonRewards() const { return wonRewards; } // the rewards of the last win
    // Stores the end of a level, however it ended. A win gives back the life that the level took. Replays and test plays
    // change nothing.
    void StoreEnd(const GameStatistics& played, bool tookLife, bool incrementAttempts = true);

private:
    bool AddEventScore(int eventId, int score, int levelNumber); // false if the event doesn't accept the score
    void GrantRewards(const GameStatistics& won, int coins);
    void OpenWhatFollows(int levelNumber);

    const CommandContext& game;
    PlayerChanges& changes;
    CommandsModule& commands;
    CommandsOldModule& commandsOld;
    std::function<void()> leaveToTown;
    std::vector<Reward> wonRewards;
};

// If the campaign level introduces a booster or trick, gives the player three of them to try out. If it is a booster, the
// next level's popup also shows a hint about it.
void GiveNewItem(CommandsModule& commands, int levelNumber);
