#pragma once
#include "competitions/GroupTable.h"
#include "engine/Task.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/state/PlayerDto.h"

struct App;

// How urgently a caller needs a fresh table.
struct TableRefresh {
    // Sends a request even right after a failure. Screens that were just opened set this; frequent timers don't.
    bool ignoreRetryDelay = false;
    // Only a table requested after this time counts, for example after the event's end.
    DateTime notBefore = {};
};

// The group of one event: players that the game server has put together, or simulated ones. All screens get their tables here, so
// that they show the same. The player's own row always has the score that is stored in this game.
//
//     GroupTable table = co_await Competitions::Of(app).Service(meta).LazyUpdateScoreTable(groupId, score);
class GroupService : public Owner {
public:
    GroupService(App& app, const BundleEventMeta& meta) : app(app), happeningMeta(meta) {}

    // Returns the table that was loaded last; empty if there is none yet.
    virtual GroupTable GetSortedTable(const std::string& groupId, int playerScore) const = 0;
    // Returns a table that is at most a minute old, and requests a new one if necessary. Throws if there is no suitable table.
    virtual Task<GroupTable> LazyUpdateScoreTable(std::string groupId, int playerScore, TableRefresh refresh = {}) = 0;
    virtual Task<std::string> InitGroup() = 0; // joins a new group; returns its id
    virtual Task<> SendTrackedData(std::string groupId, std::vector<ScoreStamp> tracks) = 0;

    static constexpr int groupSize = 5; // number of players in an hour competition or a boat race

protected:
    const std::string& OwnId() const;
    size_t EqualsBeforePlayer(int playerScore) const; // how many members with the same score may be placed before the player
    GroupTable Sorted(GroupTable rows) const;         // `rows` needn't contain the player's row
    App& app;
    BundleEventMeta happeningMeta;
};
