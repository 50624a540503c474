#pragma once
#include <filesystem>
#include <map>
#include <string>
#include "engine/WebRequest.h"
#include "leveldrawing/LevelServerRecords.h"

// The data and replies of a level server. Without a server's address, the editor uses its own LevelStore, which contains the
// whole campaign. The test server offers the same through HTTP, and also stores drafts.
class LevelStore {
public:
    // Drafts and test games are stored in `folder`. Without a folder, none are stored, and any password is accepted.
    explicit LevelStore(std::string folder = "");
    WebReply Answer(const WebRequest& request); // uses only the path of the URL, whatever the host
    void EndLogins() { tokens.clear(); }        // logs out all users, for tests

private:
    struct Stored {
        LevelDto dto;
        std::string file; // path of the .level file of a campaign level, or of a draft's .json file
        std::filesystem::file_time_type written = {};
    };
    WebReply Auth(const LoginReq& request);
    WebReply Query(const LevelQueryReq& request);
    WebReply Post(const LevelPostReq& request, const StaffDto& author);
    WebReply Data(const std::string& name);
    WebReply Picture(const std::string& name);
    WebReply LogPlays(const GameStatReq& request, const StaffDto& player);
    const Stored* Find(const std::string& name) const; // name: id and hash, like "48-0a1b…"
    void ReadCampaign();
    void ReadDrafts();

    const std::string folder;
    std::map<int, Stored> levels; // by id; the id of a campaign level is its number
    std::map<std::string, const StaffDto*> tokens;
};
