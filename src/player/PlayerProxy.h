#pragma once
#include "player/state/Player.h"

// The player of this run, and the rules for changing it.
//
// All code may read the player: `proxy.Get()` returns a `const Player&`, through which nothing can be changed. Code that must
// change something defines a command. Only the code that runs commands can create a PlayerWriteKey, and it passes the writable
// player to a command's Execute:
//
//     Player& player = proxy.GetForCommand(PlayerWriteKey());      // compiles only there
//
// Only AssignCohort changes a value without a command.

class PlayerWriteKey {
    friend class PlayerChanges; // executes the commands for CommandsModule and CommandsOldModule
    PlayerWriteKey() {}
};

class PlayerProxy {
public:
    // `playerListener` is notified of changed items and lives. It must outlive the proxy.
    explicit PlayerProxy(PlayerListener& playerListener) : playerListener(playerListener) {}

    void SetPlayer(std::unique_ptr<Player> loaded);
    bool HasPlayer() const { return player != nullptr; }
    const Player& Get() const; // throws until a player is loaded
    Player& GetForCommand(PlayerWriteKey);

    PlayerLives::TimeContext GetActiveTownLivesContext() const;

    // Stores the player's group in an A/B test. The save file contains it after the next command.
    void AssignCohort(int testId, int cohort);

private:
    Player& Loaded() const;
    PlayerListener& playerListener;
    std::unique_ptr<Player> player;
};
