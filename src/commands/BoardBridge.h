#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "match3/board/BoardWorld.h"

// The level being played asks for its player and changes them in the board's own words; these classes hand that on to the real player.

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
    // Where the game goes after a level; the app sets it. A way that isn't set does nothing.
    struct Ways {
        std::function<void(const GameStatistics&)> leaveToTown;
        std::function<void()> leaveToEditor;
        std::function<void(const LevelDto&)> playLevel;
    };
    BoardCommandsBridge(const CommandContext& game, PlayerChanges& changes, CommandsModule& commands, CommandsOldModule& commandsOld,
                        Ways ways = {})
        : game(game),
          changes(changes),
          commands(commands),
          commandsOld(commandsOld),
          ways(std::move(ways)) {}

    bool SpendTrick(TrickId id) override;
    void RestorePledgedLife() override;
    void StoreFirstTryAttempt(int levelNumber) override;
    void StoreWin(GameStatistics& won, int coins, bool tookLife) override;
    void LeaveToTown(const GameStatistics& statistics) override;
    void LeaveToEditor() override;
    void PlayLevel(const LevelDto& level) override;

    const std::vector<Reward>& WonRewards() const { return wonRewards; }           // of the last win, as they were granted
    // However it ended: a win gives back the life that it took. Replays and test plays leave no trace.
    void StoreEnd(const GameStatistics& played, bool tookLife, bool incrementAttempts = true);

private:
    bool AddEventScore(int eventId, int score, int levelNumber);       // false: the event doesn't take it
    void GrantRewards(const GameStatistics& won, int coins);
    void OpenWhatFollows(int levelNumber);

    const CommandContext& game;
    PlayerChanges& changes;
    CommandsModule& commands;
    CommandsOldModule& commandsOld;
    Ways ways;
    std::vector<Reward> wonRewards;
};

// The booster or trick that a campaign level introduces, if it does: some to try out, and the word about it before the next level.
void GiveNewItem(CommandsModule& commands, int levelNumber);
