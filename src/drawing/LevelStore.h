#pragma once
#include <filesystem>
#include <map>
#include <string>
#include "drawing/LevelServerRecords.h"
#include "engine/WebRequest.h"

// What a level server knows and answers. Without an address the editor asks one of its own, and sees the whole campaign; the
// test server puts the same behind HTTP, with drafts.
class LevelStore {
public:
    // `folder`: for drafts and test plays; empty: it keeps none, and any password will do.
    explicit LevelStore(std::string folder = "");
    WebReply Answer(const WebRequest& request);         // the path alone counts, whoever the host is
    void EndLogins() { tokens.clear(); }                // all of them, for tests

private:
    struct Stored {
        LevelDto dto;
        std::string file;                               // a campaign's text, or a draft's record
        std::filesystem::file_time_type written = {};
    };
    WebReply Auth(const LoginReq& request);
    WebReply Query(const LevelQueryReq& request);
    WebReply Post(const LevelPostReq& request, const StaffDto& author);
    WebReply Data(const std::string& name);
    WebReply Picture(const std::string& name);
    WebReply LogPlays(const GameStatReq& request, const StaffDto& player);
    const Stored* Find(const std::string& name) const;  // "48-0a1b…"
    void ReadCampaign();
    void ReadDrafts();

    const std::string folder;
    std::map<int, Stored> levels;                       // by id; a campaign's level has its number
    std::map<std::string, const StaffDto*> tokens;
};
