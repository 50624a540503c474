#pragma once
#include <map>
#include "player/Notices.h"
#include "player/state/FolderLock.h"
#include "player/state/Player.h"

// The player between two runs of the game: one file, "PlayerProgress", that holds the whole state and is written anew after
// each command. The one before it stays as "PlayerProgress.previous", and steps in for one that a disk has damaged.
//
// A save that fails never stops the game: the old file stays whole, the player is told once, and the next command tries
// again. While NeedsAnotherTry() holds, whoever owns the clock saves again every `secondsBetweenTries`.

namespace PlayerProgressMigrationZq {
void Migrate(PlayerDto& dto);                          // a state saved by a much older client, to today's form
}

// From JSON text, as the save file and the game server hold it. Throw for what is no player.
PlayerDto DeserializeToDto(const std::string& text);
std::unique_ptr<Player> DeserializePlayer(const Platform& platform, const std::string& text);

class PlayerSave {
public:
    static constexpr float secondsBetweenTries = 5;

    // Takes the folder for this process.
    PlayerSave(std::string folder, Notices& notices);

    struct Loaded {
        std::string text;                              // as saved: the game server gets it at the start
        std::unique_ptr<Player> player;
    };
    // None without a save. What can't be read is set aside under another name, and a player who loses by it is told; if even
    // that fails, so does loading, and nothing is written over it.
    std::optional<Loaded> LoadLocalPlayerIfExists(const Platform& platform);

    void SavePlayerProgress(const Player& player, bool syncToServer, bool forceSync);
    bool Replace(const Player& player);                // by another one, who goes to the server only once he is on the disk
    bool NeedsAnotherTry() const { return failing; }

    // A player who isn't played is kept in a file beside the save.
    void KeepBeside(const std::string& name, const Player& other, const std::string& reason) const;

    // Hears of each state that is to go to the game server. It decides whether and when.
    std::function<void(const PlayerDto& dto, bool forceSync)> syncPlayerProgress;

    // Developers: start anew each time, and leave save and server alone. Switched on, it holds at once; switched off, from the
    // next start on, or this run's new player would replace the real one.
    bool UsesZeroPlayer() const;

    // The save's JSON, without a lock, for tools. Throws what is wrong with the file.
    static std::string ReadText(const std::string& path);

private:
    bool Write(const PlayerDto& dto);
    std::optional<Loaded> LoadNewest(const Platform& platform, std::map<std::string, std::string>& broken) const;
    void SetAside(const std::string& file, const std::string& reason);
    void KeepNewer(const std::string& reason) const;   // as it is, whatever is saved from here on
    void OnFailure(SaveTrouble trouble, const std::string& reason);
    std::string folder;
    std::string path;
    std::string previous;
    FolderLock lock;
    Notices& notices;
    mutable bool useZeroPlayer = false;
    bool failing = false;
};
