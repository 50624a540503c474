#pragma once
#include "competitions/GroupRecords.h"
#include "player/gamedata/BundleEventMeta.h"
#include "tools/gameserver/Players.h"

// The live events of the test server, and the groups in which its players meet. A group begins with the game's own rivals
// (src/competitions/Rivals.h) and one free place. The first player takes this place. Each later player replaces a rival who
// hasn't scored yet.

struct Member {
    std::string userId, seat; // seat: id of the rival that this member has replaced
    int score = 0;
    FIELDS(userId, seat, score)
};
struct StoredGroup {
    std::string id;
    int eventId = 0;
    int64_t start = 0; // Unix seconds
    std::vector<Member> members;
    FIELDS(id, eventId, start, members)
};

class Groups {
public:
    // `eventsFile` may be empty: then the game's calendar plans the events.
    Groups(Players& players, const std::string& folder, std::string eventsFile);

    std::string EventsFile() const; // the events that games download, marked to use this server's groups
    GroupInitResp OnInit(const std::string& kind, const GroupInitReq& request);
    GroupScoresResp OnUpdate(const std::string& id, const GroupScoresReq& request);
    TntGroupScoresResp OnTournamentScores(const TntGroupReq& request);
    TntGroupPlayersResp OnTournamentPlayers(const TntGroupReq& request);
    void AssignTournaments(const std::string& userId); // only tournaments whose minimum goal the player has reached

private:
    std::vector<BundleEventMeta> Events() const;
    BundleEventMeta EventOf(const StoredGroup& group) const;
    GroupTable Rows(const StoredGroup& group) const; // members and rivals
    StoredGroup& Find(const std::string& id);
    bool Join(StoredGroup& group, const std::string& userId); // false: no rival is left whose place the player could take
    std::vector<GroupPlayerDto> Others(const StoredGroup& group, const std::string& userId) const;
    void Keep() const;

    Players& players;
    std::string path, eventsFile;
    std::vector<StoredGroup> groups;
};
