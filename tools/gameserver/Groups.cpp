#include "tools/gameserver/Groups.h"
#include "competitions/Rivals.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRecord.h"
#include "events/core/EventCalendar.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "foundation/FileUtils.h"
#include "player/gamedata/EventMetaDto.h"

using StoredGroups = std::vector<StoredGroup>;
JSON_RECORD(StoredGroups)

static DateTime Now() { return ServerTime::GetUtcNow(); }

Groups::Groups(Players& players, const std::string& folder, std::string eventsFile)
    : players(players),
      path(folder + "/groups"),
      eventsFile(std::move(eventsFile)) {
    if (auto text = Files::Read(path)) groups = JsonHelper::Deserialize<StoredGroups>(*text);
    if (!this->eventsFile.empty()) EventsFile(); // throws if the file is missing or can't be read
}
void Groups::Keep() const { FileUtils::WriteAllText(path, JsonHelper::SerializeToString(groups)); }

// ---- events

std::string Groups::EventsFile() const {
    JsonValue file;
    if (eventsFile.empty()) {
        const std::string calendar = "events/calendar.json";
        file = EventCalendar::MakeEventsFile(JsonValue::Parse(Resources::LoadText(calendar).value(), calendar, JsonValue::Dialect::relaxed),
                                             {}, Now(), [](const std::string& fault) { throw Error(fault); });
    } else {
        file = JsonValue::Parse(Files::ReadOrFail(eventsFile), eventsFile);
    }
    for (JsonValue& event : file["events"].Items()) event["fake"] = false;
    return file.ToText();
}

std::vector<BundleEventMeta> Groups::Events() const {
    std::vector<BundleEventMeta> events;
    const JsonValue file = JsonValue::Parse(EventsFile());
    for (const JsonValue& event : file["events"].Items()) {
        EventMetaDto dto;
        ReadJson(event, dto);
        events.push_back(MakeEventMeta(dto, [](const std::string&) { return nullptr; }, [](const std::string&) {}));
    }
    return events;
}

BundleEventMeta Groups::EventOf(const StoredGroup& group) const {
    const auto events = Events();
    const auto event = std::ranges::find(events, group.eventId, &BundleEventMeta::id);
    return event == events.end() ? throw ArgumentError("The event is over") : *event;
}

// ---- groups

StoredGroup& Groups::Find(const std::string& id) {
    const auto group = std::ranges::find(groups, id, &StoredGroup::id);
    return group == groups.end() ? throw ArgumentError("There is no group " + id) : *group;
}

GroupTable Groups::Rows(const StoredGroup& group) const {
    GroupTable rows = Rivals::At(EventOf(group), DateTime::FromUnixSeconds(group.start), Now());
    std::erase_if(rows, [&](auto& rival) { return Contains(group.members, rival.userId, &Member::seat); });
    for (const Member& member : group.members) rows.push_back({.userId = member.userId, .score = member.score});
    return rows;
}

bool Groups::Join(StoredGroup& group, const std::string& userId) {
    if (Contains(group.members, userId, &Member::userId)) return true;
    Member member{.userId = userId};
    if (!group.members.empty()) { // the first member takes the free place, all others replace a rival
        const GroupTable rows = Rows(group);
        const int first = Rivals::FirstScore(EventOf(group));
        const auto leaves = std::ranges::find_if(
            rows, [&](auto& row) { return row.score == first && !Contains(group.members, row.userId, &Member::userId); });
        if (leaves == rows.end()) return false;
        member.seat = leaves->userId;
    }
    group.members.push_back(member);
    Keep();
    return true;
}

std::vector<GroupPlayerDto> Groups::Others(const StoredGroup& group, const std::string& userId) const {
    std::vector<GroupPlayerDto> others;
    for (auto& row : Rows(group))
        if (row.userId != userId) others.push_back({row.userId, row.score});
    return others;
}

GroupInitResp Groups::OnInit(const std::string& kind, const GroupInitReq& request) {
    const std::string userId = players.WhoIs(request.auth.value());
    auto isMeant = [&](const BundleEventMeta& event) {
        const std::string its = event.tpe == EvtType::boatRace                                    ? "boat-race"
                                : !event.hourCompetition                                          ? ""
                                : event.hourCompetition->type == HourCompetitionType::rainbowRush ? "rainbow-rush"
                                                                                                  : "raining-hearts";
        return its == kind && event.start <= Now() && Now() < event.pass;
    };
    const auto events = Events();
    const auto event = std::ranges::find_if(events, isMeant);
    if (event == events.end()) throw ArgumentError("There is no " + kind + " now");
    for (StoredGroup& group : groups) { // joins a group that has just begun
        const bool isNew = Now().ToUnixSeconds() - group.start < 120 && !Contains(group.members, userId, &Member::userId);
        if (group.eventId == event->id && isNew && Join(group, userId)) return {group.id, Others(group, userId)};
    }
    const int64_t start = Now().ToUnixSeconds();
    StoredGroup& group =
        groups.emplace_back(StoredGroup{.id = fmt::format("{}/{}.{}", kind, start, groups.size()), .eventId = event->id, .start = start});
    Join(group, userId);
    return {group.id, Others(group, userId)};
}

GroupScoresResp Groups::OnUpdate(const std::string& id, const GroupScoresReq& request) {
    const std::string userId = players.WhoIs(request.auth.value());
    StoredGroup& group = Find(id);
    const auto member = std::ranges::find(group.members, userId, &Member::userId);
    if (member == group.members.end()) throw ArgumentError(userId + " isn't in the group " + id);
    if (std::exchange(member->score, request.score) != request.score) Keep();
    const auto arrived = std::ranges::count_if(Rows(group), [](auto& row) { return row.score >= BoatRaceEventState::levelsToWin; });
    return {.finished = EventOf(group).tpe == EvtType::boatRace && arrived >= BoatRaceEventState::prizes,
            .competitors = Others(group, userId)};
}

// ---- tournaments: the scores are part of the saves

void Groups::AssignTournaments(const std::string& userId) {
    const auto events = Events();
    for (const ActiveTournamentDto& active : players.SaveOf(userId).tournaments.active.value_or(std::vector<ActiveTournamentDto>())) {
        const auto event = std::ranges::find(events, active.id, &BundleEventMeta::id);
        if (event == events.end() || !event->tournament || !event->tournament->minGoal ||
            active.score.value_or(0) < event->tournament->minGoal->goal) {
            continue;
        }
        auto isIn = [&](const StoredGroup& group) {
            return group.eventId == active.id && Contains(group.members, userId, &Member::userId);
        };
        if (std::ranges::any_of(groups, isIn)) continue;
        auto group = std::ranges::find_if(groups, [&](StoredGroup& one) { return one.eventId == active.id && Join(one, userId); });
        if (group == groups.end()) { // in all groups, no rival can be replaced any more: creates a new group
            int id = active.id;
            while (Contains(groups, std::to_string(id), &StoredGroup::id)) ++id;
            group = groups.insert(group, {.id = std::to_string(id), .eventId = active.id, .start = event->start.ToUnixSeconds()});
            Join(*group, userId);
        }
        players.Push(userId, {.id = "tnt" + std::to_string(active.id),
                              .name = "assignTntGroup",
                              .data = JsonValue::Object({{"tntId", active.id}, {"groupId", std::stoi(group->id)}})});
    }
}

TntGroupScoresResp Groups::OnTournamentScores(const TntGroupReq& request) {
    StoredGroup& group = Find(request.groupId);
    for (Member& member : group.members) {
        for (const ActiveTournamentDto& active :
             players.SaveOf(member.userId).tournaments.active.value_or(std::vector<ActiveTournamentDto>())) {
            if (active.id == group.eventId) member.score = active.score.value_or(0);
        }
    }
    TntGroupScoresResp answer{.scores = OrderedMap<std::string, int>()};
    for (auto& row : Rows(group)) (*answer.scores)[row.userId] = row.score;
    return answer;
}

TntGroupPlayersResp Groups::OnTournamentPlayers(const TntGroupReq& request) {
    const StoredGroup& group = Find(request.groupId);
    TntGroupPlayersResp answer{.players = OrderedMap<std::string, TntGroupPlayerDto>()};
    for (auto& row : Rows(group)) {
        TntGroupPlayerDto& player = (*answer.players)[row.userId];
        if (Contains(group.members, row.userId, &Member::userId)) {
            const SocialDto social = players.SaveOf(row.userId).social;
            player = {.nick = social.nick.value_or(""), .avatarEmbedded = social.avatarEmbedded};
        }
    }
    return answer;
}
