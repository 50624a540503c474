#pragma once
#include "engine/Task.h"
#include "events/competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/state/PlayerDto.h"

struct App;

// How much somebody needs a fresh table.
struct TableWish {
    bool atOnce = false;                                // ask even right after a failure, for a screen just opened; timers wait
    DateTime notBefore = {};                            // only a table asked for after this moment counts, such as the event's end
};

// The group of one event, of those players that the game server has put together, or of made-up ones. Everybody who shows a
// table asks here, so that all show the same. The player's own row always carries the score that this game knows.
//
//     GroupTable table = co_await Competitions::Of(app).Service(meta)->LazyUpdateScoreTable(groupId, score);
class GroupService : public Owner {
public:
    GroupService(App& app, const BundleEventMeta& meta) : app(app), happeningMeta(meta) {}

    // The last table that was loaded; empty: there is none yet.
    virtual GroupTable GetSortedTable(const std::string& groupId, int playerScore) const = 0;
    // Fails when there is no table that will do. The server is asked once a minute at most.
    virtual Task<GroupTable> LazyUpdateScoreTable(std::string groupId, int playerScore, TableWish wish = {}) = 0;
    virtual Task<std::string> InitGroup() = 0;          // joins a new group; answers its id
    virtual Task<> SendTrackedData(std::string groupId, std::vector<ScoreStamp> tracks) = 0;

    static constexpr int groupSize = 5;                 // of hours and races

protected:
    const std::string& OwnId() const;
    size_t BehindEquals(int playerScore) const;         // how many members with the player's score may stand before the player
    GroupTable Sorted(GroupTable rows) const;           // with or without the player
    App& app;
    BundleEventMeta happeningMeta;
};
