#pragma once
#include <map>
#include <set>
#include "engine/Owner.h"
#include "engine/files/Content.h"
#include "foundation/http/HttpRoutine.h"

// Downloads scenes, templates and pictures that don't ship with the game or that the server has in a newer version. Each is
// downloaded when the game loads it by its address, and stored in the data folder. Developers can switch their machine to the
// development server; the file "content-source" stores this choice. See docs/content.md.
class RemoteContentManager : public Owner {
public:
    enum class Mode { prod, dev };

    explicit RemoteContentManager(const std::string& dataFolder);
    ~RemoteContentManager() override;
    std::string Describe() const override { return "RemoteContentManager"; }

    Mode GetMode() const { return mode; }
    void AdmSetMode(Mode newMode); // takes effect at the next start

private:
    static constexpr double listLasts = 60;  // seconds; after that, the next load requests a new list
    static constexpr int patience = 8;       // timeout for the list in seconds: a player may be waiting
    static constexpr int filePatience = 120; // timeout for each file in seconds: the connection may be slow

    struct File {
        std::string name, md5, bytes;
    };

    Mode ReadMode() const;
    Task<> ReadList();
    Task<> Download(std::string address, bool isHere, LoadState& state);
    Task<> LookForNewer(std::string address);
    void InstallUpdates(); // stores new files, and removes files that the server no longer has
    bool IsWanted(const std::string& file) const;
    void Forget(const std::function<bool(const std::string& file)>& isGone); // removes downloaded files
    bool CanBeRead(const std::string& address);
    Task<> Fetch(std::string address, bool isHere, LoadState& state);

    const std::string modePath;
    Mode mode;
    const std::string server; // empty: all content ships with the game
    const std::string folder;
    HttpRoutine http;
    std::optional<Pending<>> reading;
    double readAt = 0;
    std::map<std::string, std::string> list; // the MD5 of each file that the server has
    bool isListNew = false;
    std::map<std::string, std::vector<File>> arrived; // downloaded but not stored yet, by address
    std::set<std::string> coming;                     // addresses that are being updated in the background
};
