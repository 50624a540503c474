#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "match3/board/BoardWorld.h"

// The level being played asks for its player and changes them in the board's own words; here stand the real ones behind.

class BoardPlayerBridge : public BoardPlayer {
public:
    explicit BoardPlayerBridge(const CommandContext& game, std::function<bool()> isAdmin = {})
        : game(game), isAdmin(std::move(isAdmin)) {}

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

class BoardCommandsBridge : public BoardCommands {
public:
    // Where a level leads is decided above; what is missing here does nothing.
    struct Ways {
        std::function<std::vector<Reward>(const GameStatistics&)> winRewards;      // besides the coins, as the win screen shows them
        std::function<void(const GameStatistics&)> leaveToTown;
        std::function<void()> leaveToEditor;
        std::function<void(const LevelDto&)> playLevel;
    };
    BoardCommandsBridge(const CommandContext& game, CommandsModule& commands, CommandsOldModule& commandsOld, Ways ways = {})
        : game(game), commands(commands), commandsOld(commandsOld), ways(std::move(ways)) {}

    bool SpendTrick(TrickId id) override;
    void RestorePledgedLife() override;
    void PickRandomBuilding() override;
    void StoreFirstTryAttempt(int levelNumber) override;
    void AddEventScore(int eventId, EvtType type, int score, int levelNumber) override;
    void GrantWinRewards(const GameStatistics& statistics, int coins) override;
    void LeaveToTown(const GameStatistics& statistics) override;
    void LeaveToEditor() override;
    void PlayLevel(const LevelDto& level) override;

private:
    const CommandContext& game;
    CommandsModule& commands;
    CommandsOldModule& commandsOld;
    Ways ways;
};
