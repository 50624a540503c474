#pragma once
#include <map>
#include "player/PlayerListener.h"
#include "player/state/FolderLock.h"
#include "player/state/Player.h"

// Stores the player between two runs of the game in one file, "PlayerProgress". It holds the whole state and is rewritten after
// each command. The previous save is kept as "PlayerProgress.previous" and is loaded if the newer one is damaged.
//
// A failed save never stops the game: the old file stays intact, the player is notified once, and the next command tries
// again. While NeedsAnotherTry() is true, PlayerChanges saves again every `secondsBetweenTries`.

namespace PlayerProgressMigrationZq {
void Migrate(PlayerDto& dto); // converts a state saved by a much older client to the current form
}

// Read a player from JSON, in the form used by the save file and the game server. Throw if it isn't a valid player.
PlayerDto DeserializeToDto(const std::string& text);
std::unique_ptr<Player> DeserializePlayer(const Platform& platform, const std::string& text);

class PlayerSave {
public:
    static constexpr float secondsBetweenTries = 5;

    // Locks the folder for this process.
    PlayerSave(std::string folder, PlayerListener& playerListener);

    struct Loaded {
        std::string text; // the player's JSON as saved; sent to the game server at the start
        std::unique_ptr<Player> player;
    };
    // Returns none if there is no save. A file that can't be read is renamed and kept; if no other one can be loaded either, the
    // player is notified. If the renaming fails, this throws, so that nothing is written over the file.
    std::optional<Loaded> LoadLocalPlayerIfExists(const Platform& platform);

    void SavePlayerProgress(const Player& player, bool syncToServer, bool forceSync);
    // Saves `player` in place of the current player, and sends the new save to the server. Returns false if it can't be written.
    bool Replace(const Player& player);
    bool NeedsAnotherTry() const { return failing; }

    // Writes another player than the current one to a separate file beside the save. `reason` is logged with the file's name.
    void SaveBackup(const std::string& name, const Player& other, const std::string& reason) const;

    // Receives each state that should go to the game server, and decides whether and when to send it.
    std::function<void(const PlayerDto& dto, bool forceSync)> syncPlayerProgress;

    // Whether a developer has created the file "use-zero-player". The game then begins with a new player at each start, and neither
    // saves nor contacts the server. Creating the file takes effect immediately. Removing it takes effect at the next start;
    // otherwise this run's new player would replace the real one.
    bool UsesZeroPlayer() const;

    // Returns the save's JSON without locking the folder, for tools and a second window. Throws if the file can't be read or is damaged.
    static std::string ReadText(const std::string& path);

private:
    bool Write(const PlayerDto& dto);
    std::optional<Loaded> LoadNewest(const Platform& platform, std::map<std::string, std::string>& broken) const;
    void SetAside(const std::string& file, const std::string& reason);
    void KeepNewer(const std::string& reason) const; // copies the save of a newer version to another name
    void OnFailure(SaveError kind, const std::string& reason);
    std::string folder;
    std::string path;
    std::string previous;
    FolderLock lock;
    PlayerListener& playerListener;
    mutable bool useZeroPlayer = false;
    bool failing = false;
};
