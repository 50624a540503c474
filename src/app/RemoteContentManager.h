#pragma once
#include <map>
#include <set>
#include "engine/Content.h"
#include "engine/Owner.h"
#include "foundation/HttpRoutine.h"

// Scenes, templates and pictures that don't ship with the game, or are newer: each comes from a server as it is loaded by its address, and
// stays in the data folder. Developers may choose the other source on their machine; a file there remembers it. docs/content.md
class RemoteContentManager : public Owner {
public:
    enum class Mode { prod, dev };

    explicit RemoteContentManager(const std::string& dataFolder);
    ~RemoteContentManager() override;
    std::string Describe() const override { return "RemoteContentManager"; }

    Mode GetMode() const { return mode; }
    void AdmSetMode(Mode newMode);                      // content comes from there from the next start on

private:
    static constexpr double listLasts = 60;             // seconds; then the next load asks for a new one
    static constexpr int patience = 8;                  // seconds, for the list: a player may be waiting
    static constexpr int filePatience = 120;            // for each file, on a slow line

    struct File {
        std::string name, md5, bytes;
    };

    Mode ReadMode() const;
    Task<> ReadList();
    Task<> Download(std::string address, bool isHere, LoadState& state);
    Task<> LookForNewer(std::string address);
    void TakeIn();                                      // what has come, or was taken back, since the last load
    bool IsWanted(const std::string& file) const;
    void Forget(const std::function<bool(const std::string& file)>& isGone);          // what came from the server
    bool CanBeRead(const std::string& address);
    Task<> Bring(std::string address, bool isHere, LoadState& state);

    const std::string modePath;
    Mode mode;
    const std::string server;                           // empty: all there is ships with the game
    const std::string folder;
    HttpRoutine http;
    std::optional<Pending<>> reading;
    double readAt = 0;
    std::map<std::string, std::string> list;            // the MD5 of each file that the server has
    bool isListNew = false;
    std::map<std::string, std::vector<File>> arrived;   // by address
    std::set<std::string> coming;                       // addresses for which nobody waits
};
