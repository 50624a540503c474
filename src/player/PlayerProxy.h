#pragma once
#include "player/state/Player.h"

// The player of this run, and who may write it.
//
// Everybody reads: `proxy.Get()` is a `const Player&`, and C++ keeps it that way down to the last record; also a lives
// context made from it only answers. Whoever must change something writes a command. The two command runners are the only
// ones that can make a PlayerWriteKey, and they hand the writable player to a command's Execute:
//
//     Player& player = proxy.GetForCommand(PlayerWriteKey());      // builds in the runners only
//
// Two values that are not worth a command have a small door of their own, below.

class PlayerWriteKey {
    friend class CommandsModule;
    friend class CommandsOldModule;
    friend class PlayerChanges;                        // writes for both runners
    PlayerWriteKey() {}
};

class PlayerProxy {
public:
    // `notices` hears of changed items and lives, and of trouble with the save. It must outlive the proxy.
    explicit PlayerProxy(Notices& notices) : notices(notices) {}

    void SetPlayer(std::unique_ptr<Player> loaded);
    bool HasPlayer() const { return player != nullptr; }
    const Player& Get() const;                         // fails until a player is loaded
    Player& GetForCommand(PlayerWriteKey);

    PlayerLives::TimeContext GetActiveTownLivesContext() const;

    // Drawn at start and saved with the next command.
    void AssignCohort(int testId, int cohort);
    // Follows the event's end date and is not saved.
    void SetWoodenLivesActive(bool active);

private:
    Player& Loaded() const;
    Notices& notices;
    std::unique_ptr<Player> player;
};
