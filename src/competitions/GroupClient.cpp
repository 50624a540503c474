#include "competitions/GroupClient.h"
#include <set>
#include "commands/core/CommandsModule.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/sync/SyncProgressManager.h"
#include "competitions/BoatRaceRules.h"
#include "competitions/GroupRecords.h"
#include "engine/json/JsonRecord.h"
#include "foundation/EvtType.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/events/UIEvents.h"

JSON_RECORD(TntGroupReq)
JSON_RECORD(TntGroupScoresResp)
JSON_RECORD(TntGroupPlayersResp)
JSON_RECORD(GroupInitReq)
JSON_RECORD(GroupInitResp)
JSON_RECORD(GroupScoresReq)
JSON_RECORD(GroupScoresResp)
JSON_RECORD(TrackDataReq)
JSON_RECORD(TrackDataResp)

template<class Answer, class Request> static Task<Answer> Post(const App& app, std::string path, Request request) {
    return app.sync->syncService.Post<Answer>(std::move(path), std::move(request));
}

// ---- one table for all callers

void GroupClient::SwitchToGroup(const std::string& groupId) {
    if (std::exchange(group, groupId) == groupId) return;
    members.reset();
    failure = nullptr;
    underWay.reset();
}

void GroupClient::BeginGroup(const std::string& id, GroupTable itsMembers) {
    SwitchToGroup(id);
    members = std::move(itsMembers);
    askedAt = ServerTime::GetUtcNow();
    nextLazyUpdateTime = 0;
}

// Returns whether the pause until `time` still runs. A pause that is too long was set while the clock was wrong, and is ignored.
static bool IsAhead(int64_t time) {
    const int64_t left = time - ServerTime::GetTimeUnixSeconds();
    return left > 0 && left <= GroupClient::lazyUpdateTimeoutSeconds;
}

bool GroupClient::IsFreshEnough(DateTime notBefore) const { return members && askedAt >= notBefore && IsAhead(nextLazyUpdateTime); }

GroupTable GroupClient::GetSortedTable(const std::string& groupId, int playerScore) const {
    if (!members || group != groupId) return {};
    const auto own = std::ranges::find(*members, OwnId(), &CompetitionTableRow::userId);
    CompetitionTableRow row = own == members->end() ? CompetitionTableRow{.userId = OwnId()} : *own;
    row.score = playerScore;
    return GroupTables::WithPlayer(*members, row, EqualsBeforePlayer(playerScore));
}

Task<GroupTable> GroupClient::LazyUpdateScoreTable(std::string groupId, int playerScore, TableRefresh refresh) {
    // Callers pass the end of the event as `notBefore`. As long as the event is running, they accept any recent table.
    const DateTime notBefore = refresh.notBefore <= ServerTime::GetUtcNow() ? refresh.notBefore : DateTime();
    SwitchToGroup(groupId);
    while (!IsFreshEnough(notBefore)) {
        const bool isUnderWay = underWay && !underWay->IsDone();
        if (!isUnderWay && !refresh.ignoreRetryDelay && failure && IsAhead(nextTryTime)) std::rethrow_exception(failure);
        if (!isUnderWay) underWay = Start(Refresh(groupId, playerScore));
        const Pending<> request = *underWay;
        co_await request;
        if (group != groupId) throw InvalidOperationError("The player has joined another group meanwhile");
        if (failure) std::rethrow_exception(failure);
        if (askedAt >= notBefore) break; // the time of the request counts, not of the reply
    }
    co_return GetSortedTable(groupId, playerScore);
}

Task<> GroupClient::Refresh(std::string groupId, int playerScore) {
    const DateTime now = ServerTime::GetUtcNow();
    try {
        GroupTable fresh = co_await Ask(groupId, playerScore);
        if (group != groupId) co_return;
        members = std::move(fresh);
        askedAt = now;
        nextLazyUpdateTime = now.ToUnixSeconds() + lazyUpdateTimeoutSeconds;
        failure = nullptr;
        OnNewTable();
    } catch (const Error&) {
        if (group != groupId) co_return;
        failure = std::current_exception();
        nextTryTime = ServerTime::GetTimeUnixSeconds() + lazyUpdateTimeoutSeconds;
    }
}

// ---- tournaments

Task<std::string> TournamentServiceImpl::InitGroup() {
    throw InvalidOperationError("The game server assigns the groups of tournaments");
    co_return "";
}

Task<GroupTable> TournamentServiceImpl::Ask(std::string groupId, int) {
    TntGroupReq request;
    request.groupId = groupId;
    const TntGroupScoresResp reply = co_await Post<TntGroupScoresResp>(app, "/tnt-group-scores", request);
    if (!reply.scores || reply.scores->empty()) throw InvalidOperationError("The tournament's group has no members");
    // Begins with the members known so far, so that players who have left the group keep their last score.
    GroupTable fresh = members.value_or(GroupTable());
    auto rowOf = [&](const std::string& id) { return std::ranges::find(fresh, id, &CompetitionTableRow::userId); };
    if (std::ranges::any_of(*reply.scores, [&](auto& entry) { return rowOf(entry.first) == fresh.end(); })) {
        const TntGroupPlayersResp known = co_await Post<TntGroupPlayersResp>(app, "/tnt-group-players", request);
        if (!known.players) throw InvalidOperationError("The game server's reply contains no \"players\"");
        for (auto& [id, player] : *known.players) {
            if (!reply.scores->Contains(id)) continue;
            const auto there = rowOf(id);
            CompetitionTableRow& row = there == fresh.end() ? fresh.emplace_back() : *there;
            row = {.userId = id,
                   .fbUserId = player.fbUserId,
                   .nick = player.nick,
                   .avatarEmbedded = player.avatarEmbedded,
                   .cheater = player.c.value_or(false)};
        }
    }
    for (auto& [id, score] : *reply.scores)
        if (const auto row = rowOf(id); row != fresh.end()) row->score = score;
    if (fresh.empty()) throw InvalidOperationError("The game server knows none of the players in the tournament's group");
    co_return fresh;
}
void TournamentServiceImpl::OnNewTable() { UIEventManager::OnEvent(CompetitionTableUpdatedEvent(happeningMeta, Sorted(*members))); }

// ---- hour competitions and boat races

// Returns the members of the player's group without the player. Throws if another member is listed twice.
static GroupTable Others(const std::vector<GroupPlayerDto>& competitors, const std::string& ownId) {
    GroupTable others;
    std::set<std::string> seen{ownId};
    for (auto& one : competitors) {
        if (!seen.insert(one.id).second) {
            if (one.id != ownId) throw InvalidOperationError("The game server lists a player twice in the same group: " + one.id);
            continue;
        }
        if (others.size() < GroupService::groupSize - 1) others.push_back({.userId = one.id, .score = one.score});
    }
    return others;
}

std::string SmallGroupClient::InitPath() const {
    if (happeningMeta.tpe == EvtType::boatRace) return "/competition/init/boat-race";
    switch (happeningMeta.hourCompetition.value().type) {
    case HourCompetitionType::rainbowRush: return "/competition/init/rainbow-rush";
    case HourCompetitionType::rainingHearts: return "/competition/init/raining-hearts";
    }
    throw ArgumentError(fmt::format("There is no hour competition of type {}", static_cast<int>(happeningMeta.hourCompetition->type)));
}

Task<std::string> SmallGroupClient::InitGroup() {
    GroupInitReq request;
    request.durationSeconds = happeningMeta.durationMinutes * 60;
    request.start = DateTime::FromUnixSeconds(ServerTime::GetTimeUnixSeconds()).ToString();
    const GroupInitResp reply = co_await Post<GroupInitResp>(app, InitPath(), request);
    BeginGroup(reply.id, Others(*reply.competitors, OwnId()));
    co_return reply.id;
}

Task<GroupTable> SmallGroupClient::Ask(std::string groupId, int playerScore) {
    GroupScoresReq request;
    request.score = playerScore;
    const GroupScoresResp reply = co_await Post<GroupScoresResp>(app, "/competition/update/" + EscapeForUrl(groupId), request);
    GroupTable others = Others(*reply.competitors, OwnId());
    const EventState* state = app.player().bundleEvents.GetOrNull(happeningMeta.id);
    const bool isSailing = state && state->boatRace.HaveSession() && state->boatRace.currentSession->groupId == groupId;
    // The table of a boat race contains the order in which the boats have arrived. It is stored here and not by the caller,
    // because the caller may no longer exist.
    if (isSailing) {
        const GroupTable fresh = GroupTables::WithPlayer(others, {.userId = OwnId(), .score = state->boatRace.GetScore()}, 1);
        const GroupTable merged = BoatRaceRules::Merge(BoatRaceRules::StoredTable(state), fresh);
        app.changes->InOneSave([&] {
            app.commands->CheckAndExecute(BRUpdateScoresCommand{happeningMeta.id, merged, ServerTime::GetUtcNow()});
            if (reply.finished) app.commands->CheckAndExecute(BRSetFinishedCommand{happeningMeta.id});
        });
    }
    co_return others;
}

Task<> SmallGroupClient::SendTrackedData(std::string groupId, std::vector<ScoreStamp> tracks) {
    TrackDataReq request;
    request.track.entries = std::move(tracks);
    co_await Post<TrackDataResp>(app, "/competition/track/" + EscapeForUrl(groupId), request);
}
