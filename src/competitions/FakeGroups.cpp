#include "competitions/FakeGroups.h"
#include "commands/core/CommandContext.h"
#include "competitions/Rivals.h"
#include "engine/GlobalRandom.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "engine/overlay/Gui.h"
#include "foundation/EvtType.h"
#include "foundation/FileUtils.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/events/UIEvents.h"
#include "ui/services/People.h"

static const Log logger = Log::create<FakeGroupService>();
using Groups = std::vector<FakeGroupFile::Group>;
JSON_RECORD(Groups)

// ---- the file

std::string FakeGroupFile::Path() const { return Files::DataFolder() + "/" + name; }

void FakeGroupFile::Read() {
    if (groups) return;
    groups.emplace();
    try {
        const auto text = Files::Read(Path());
        if (!text) return;
        saved = *text;
        for (Group& group : JsonHelper::Deserialize<Groups>(*text))
            if (app.game->events.GetBundleEventMeta(group.id))
                std::erase_if(*groups, [&](auto& one) { return one.id == group.id; }), groups->push_back(std::move(group));
    } catch (const std::exception& error) {
        logger.warn(fmt::format("Error reading {}: {}", Path(), error.what()));
    }
}
bool FakeGroupFile::Save() {
    const std::string text = groups->empty() ? "" : JsonHelper::SerializeToString(*groups);
    if (text == saved) return false;
    if (text.empty()) Files::Delete(Path());
    else FileUtils::WriteAllText(Path(), text);
    saved = text;
    return true;
}
FakeGroupFile::Group* FakeGroupFile::Find(int eventId) {
    Read();
    const auto group = std::ranges::find(*groups, eventId, &Group::id);
    return group == groups->end() ? nullptr : &*group;
}
bool FakeGroupFile::Set(Group group) {
    if (Group* there = Find(group.id)) *there = std::move(group);
    else groups->push_back(std::move(group));
    return Save();
}
void FakeGroupFile::Clear(int eventId) {
    Read();
    std::erase_if(*groups, [=](const Group& group) { return group.id == eventId; });
    Save();
}

// ---- the group

static const EventState* StateOf(const App& app, int eventId) { return app.player().bundleEvents.GetOrNull(eventId); }

int FakeGroupService::OwnScore() const {
    const EventState* state = StateOf(app, happeningMeta.id);
    if (happeningMeta.tpe == EvtType::hourCompetition) return state ? state->hourCompetition.score : 0;
    if (happeningMeta.tpe == EvtType::boatRace) return state && state->boatRace.HaveSession() ? state->boatRace.GetScore() : 0;
    const ActiveTournament* active = app.player().tournaments.GetActive(happeningMeta.id);
    return active ? active->score : 0;
}
std::optional<DateTime> FakeGroupService::GroupStart() const {
    const EventState* state = StateOf(app, happeningMeta.id);
    std::optional<DateTime> start = happeningMeta.start;
    if (happeningMeta.tpe == EvtType::hourCompetition) start = state ? state->GetStarted(happeningMeta) : std::nullopt;
    if (happeningMeta.tpe == EvtType::boatRace)
        start = state && state->boatRace.HaveSession() ? std::optional(state->boatRace.currentSession->startTime) : std::nullopt;
    return start ? std::optional(DateTime::FromUnixSeconds(start->ToUnixSeconds())) : std::nullopt; // in whole seconds, as in the save
}
DateTime FakeGroupService::RivalsMoveUntil() const {
    const DateTime now = ServerTime::GetUtcNow();
    const EventState* state = StateOf(app, happeningMeta.id);
    if (happeningMeta.tpe != EvtType::boatRace || !state || !state->boatRace.HaveSession()) return now;
    const BoatRaceSession& race = *state->boatRace.currentSession;
    for (const ScoreStamp& stamp : race.scoreStamps)
        if (stamp.score >= BoatRaceEventState::levelsToWin) return std::min(now, race.startTime + TimeSpan::FromSeconds(stamp.time));
    return now;
}

CompetitionTableRow FakeGroupService::OwnRow(int playerScore) const {
    const GroupTable rows = Rows();
    const auto own = std::ranges::find(rows, OwnId(), &CompetitionTableRow::userId);
    CompetitionTableRow row = own == rows.end() ? CompetitionTableRow{.userId = OwnId()} : *own;
    row.score = playerScore;
    return row;
}
GroupTable FakeGroupService::Rows() const {
    const FakeGroupFile::Group* group = file.Find(happeningMeta.id);
    return group ? group->rows : GroupTable();
}
void FakeGroupService::SetTable(GroupTable rows) {
    const FakeGroupFile::Group* before = file.Find(happeningMeta.id);
    FakeGroupFile::Group group = before ? *before : FakeGroupFile::Group{.id = happeningMeta.id};
    if (happeningMeta.tpe != EvtType::tournament && !group.groupId) group.groupId = "1";
    group.rows = Sorted(std::move(rows));
    if (file.Set(group) && happeningMeta.tpe == EvtType::tournament)
        UIEventManager::OnEvent(CompetitionTableUpdatedEvent(happeningMeta, group.rows));
}

void FakeGroupService::MoveRivals() {
    const auto start = GroupStart();
    if (!Rivals::Has(happeningMeta) || !start) return;
    GroupTable now = Rivals::At(happeningMeta, *start, RivalsMoveUntil());
    now.push_back(OwnRow(OwnScore()));
    SetTable(std::move(now));
}
void FakeGroupService::UpdateSelfScore(int playerScore) {
    GroupTable rows = Rows();
    // A table that a developer has edited may not contain the player.
    const auto own = std::ranges::find(rows, OwnId(), &CompetitionTableRow::userId);
    if (own != rows.end()) own->score = playerScore;
    else if (rows.empty() || happeningMeta.tpe == EvtType::tournament) return;
    else rows.push_back({.userId = OwnId(), .score = playerScore});
    SetTable(std::move(rows));
}

GroupTable FakeGroupService::GetSortedTable(const std::string&, int) const { return Rows(); }
Task<GroupTable> FakeGroupService::LazyUpdateScoreTable(std::string, int playerScore, TableRefresh) {
    MoveRivals();
    UpdateSelfScore(playerScore);
    co_return Rows();
}
Task<std::string> FakeGroupService::InitGroup() {
    // Simulated rivals have no scores yet, because these depend on the start time, which is stored after this call.
    if (Rivals::Has(happeningMeta)) ClearTable();
    else FillFakeGroup(0, false);
    const FakeGroupFile::Group* group = file.Find(happeningMeta.id);
    co_return group ? group->groupId.value_or("1") : "1";
}

void FakeGroupService::FillFakeGroup(int cheaters, bool selfCheater) {
    const PlayerSocial& social = app.player().social;
    GroupTable rows;
    rows.push_back({.userId = OwnId(), .nick = social.nick.value_or(""), .avatarEmbedded = social.avatarEmbedded, .cheater = selfCheater});
    while (rows.size() < groupSize) {
        const size_t number = rows.size();
        const bool isCheater = cheaters-- > 0;
        rows.push_back({.userId = fmt::format("fakeUserId-{}", number),
                        .nick = fmt::format("{}-{}", isCheater ? "fakeCheater" : "fakeNick", number),
                        .avatarEmbedded = GlobalRandom().NextInt(1, 41),
                        .cheater = isCheater,
                        .score = GlobalRandom().NextInt(5, 7)});
    }
    SetTable(std::move(rows));
}

void FakeGroupService::AdmEditFakeGroup(int maxScore) {
    const Gui::Column column;
    const FakeGroupFile::Group* group = file.Find(happeningMeta.id);
    Gui::Label("groupId: " + (group ? group->groupId.value_or("1") : "1"));
    {
        const Gui::Row head;
        Gui::Label("Name", {.width = 100});
        Gui::Label("Score", {.width = 100});
    }
    for (const CompetitionTableRow& row : Rows()) {
        if (row.userId == OwnId()) continue;
        const Gui::Row line;
        Gui::Label(app.Get<PlayerInfoManager>().GetForCompetition(row).name + " - ", {.width = 100});
        Gui::Label(std::to_string(row.score), {.width = 50});
        const bool isLess = Gui::Button("-1", {.width = 50}) && row.score > 0,
                   isMore = Gui::Button("+1", {.width = 50}) && row.score < maxScore;
        if (!isLess && !isMore) continue;
        GroupTable changed = Rows();
        const int score = row.score + (isMore ? 1 : -1);
        *std::ranges::find(changed, row.userId, &CompetitionTableRow::userId) = {.userId = row.userId, .score = score};
        SetTable(std::move(changed));
    }
}
