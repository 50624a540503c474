#include "devconsole/CompetitionEditors.h"
#include "commands/families/Adm.h"
#include "engine/GlobalRandom.h"
#include "foundation/EvtType.h"
#include "foundation/time/ServerTime.h"
#include "player/gamedata/LiveEvents.h"
#include "player/gamedata/Records.h"
#include "player/state/Player.h"

void CompetitionEditors::Gui() {
    GuiTournaments();
    GuiHourCompetition();
    GuiBoatRace();
}

const BundleEventMeta* CompetitionEditors::GuiHead(const char* kind, const char* open, int eventId, const std::string& group,
                                                   Editor& editor) {
    {
        Gui::Row row;
        Gui::Label(fmt::format("[{} {}], {}{}", kind, eventId, group.empty() ? "no group" : group, fakeEvents.Has(eventId) ? ", fake" : ""),
                   {.width = 280});
        if (editor.eventId == eventId) {
            if (Gui::Button("close", {.width = 70})) editor.eventId.reset();
        } else if (Gui::Button(open, {.width = 130})) {
            editor.eventId = eventId;
            editor.score.Reset();
        }
    }
    if (editor.eventId != eventId) return nullptr;
    const BundleEventMeta* meta = app.game->events.GetBundleEventMeta(eventId);
    if (!meta) Gui::Label(fmt::format("EventMeta {} not found", eventId));
    return meta;
}

static std::string GroupName(const std::optional<std::string>& groupId) {
    return groupId && !groupId->empty() ? "groupId: " + *groupId : "";
}

// Shows which of two states applies. Returns true if the developer has chosen the other state.
static bool Choose(bool isThere, const std::string& no, const std::string& yes) {
    const std::string names[] = {no, yes};
    int chosen = isThere;
    return Gui::Toolbar(chosen, names, {.width = 300}) && chosen != isThere;
}

// ---- tournaments

void CompetitionEditors::GuiTournaments() {
    Gui::Space(10);
    const PlayerTournaments& tournaments = app.player().tournaments;
    for (auto& active : std::vector(tournaments.active)) GuiTournament(active);
    for (const BundleEventMeta* meta : app.game->events.GetActive(app.player(), ServerTime::GetUtcNow())) {
        if (meta->tpe != EvtType::tournament || tournaments.GetActive(meta->id)) continue;
        Gui::Row row;
        Gui::Label(fmt::format("[Tournament {}: no active]", meta->id), {.width = 200});
        if (Gui::Button("add active tournament", {.width = 170}))
            Run(AdmFakeTournamentCommand{[id = meta->id](Player&, PlayerTournaments& all) { all.GetOrAddActive(id); }});
    }
}

void CompetitionEditors::GuiTournament(const ActiveTournament& active) {
    const auto before = tournament.eventId;
    const BundleEventMeta* meta =
        GuiHead("Tournament", "edit tournament", active.id, active.groupId ? fmt::format("groupId: {}", *active.groupId) : "", tournament);
    if (tournament.eventId != before) {
        tournament.league.Reset();
        tournament.nextLeagueAdd.Reset();
        tournament.fakeGroupSize.Reset();
    }
    if (!meta || !meta->tournament) return;
    tournament.score.RenderField(active.score, [&](int score) { Run(AdmSetTntScoreCommand{active.id, score}); }, {.width = 70});
    int highest = 0;
    for (auto& league : meta->tournament->leagues) highest = std::max(highest, league.num);
    GuiLeague(meta->tournament->kind, highest);
    if (fakeEvents.Has(active.id)) GuiFakeTournament(active, *meta);
    Gui::Space(10);
}

void CompetitionEditors::GuiLeague(int kind, int highestLeague) {
    const PersistentTournament* persistent = app.player().tournaments.GetPersistent(kind);
    tournament.league.RenderField(
        app.player().tournaments.GetPersistentLeagueNum(kind),
        [=, this](int league) {
            if (1 <= league && league <= highestLeague)
                Run(AdmFakeTournamentCommand{[=](Player&, PlayerTournaments& all) { all.GetOrAddPersistent(kind).leagueNum = league; }});
        },
        {.width = 70});
    tournament.nextLeagueAdd.RenderField(
        persistent ? persistent->nextLeagueAdd : 0,
        [=, this](int add) {
            Run(AdmFakeTournamentCommand{[=](Player&, PlayerTournaments& all) { all.GetOrAddPersistent(kind).nextLeagueAdd = add; }});
        },
        {.width = 70});
}

void CompetitionEditors::GuiFakeTournament(const ActiveTournament& active, const BundleEventMeta& meta) {
    const bool hasGroup = active.groupId.has_value(), isFilled = app.player().social.IsFilled();
    {
        Gui::Row row;
        const bool isSwitched = Choose(hasGroup, "no group", "has group");
        if (!isFilled) Gui::Label("Social info is not filled");
        if (isSwitched && (hasGroup || isFilled))
            Run(AdmFakeTournamentCommand{[=, id = active.id](Player&, PlayerTournaments& all) {
                all.GetOrAddActive(id).groupId = hasGroup ? std::nullopt : std::optional(1);
            }});
    }
    if (!hasGroup) return;
    const int size = app.Get<AdmCompetitions>().GetFakeGroupSize(app, meta);
    Gui::Label(fmt::format("Fake group has {} players", size));
    tournament.fakeGroupSize.RenderField(size,
                                         [&](int count) {
                                             if (count > 0) FillTntFakeGroup(active, meta, count);
                                         },
                                         {.width = 70});
}

void CompetitionEditors::FillTntFakeGroup(const ActiveTournament& active, const BundleEventMeta& meta, int count) {
    const int minGoal = meta.tournament->minGoal ? meta.tournament->minGoal->goal : 0;
    const Player& player = app.player();
    std::vector<CompetitionTableRow> rows{{
        .userId = player.userId,
        .nick = player.social.nick.value_or(""),
        .avatarEmbedded = player.social.avatarEmbedded,
        .score = active.score,
    }};
    for (int i = 1; i < count; ++i) {
        const int avatar = GlobalRandom().NextInt(1, 41);
        rows.push_back({.userId = fmt::format("fakeUserId-{}", i),
                        .nick = fmt::format("fakeNick-{}", i),
                        .avatarEmbedded = avatar,
                        .score = GlobalRandom().NextInt(minGoal, 5 * minGoal + 1)});
    }
    app.Get<AdmCompetitions>().SetFakeTable(app, meta, rows);
}

// ---- the other competitions

void CompetitionEditors::GuiHourCompetition() {
    const BundleEventMeta* active = app.game->events.GetFirstActive(EvtType::hourCompetition, app.player(), ServerTime::GetUtcNow());
    if (!active) return;
    Gui::Space(10);
    const HourCompetitionEventState& state = app.player().bundleEvents.Get(active->id).hourCompetition;
    const std::string group = GroupName(state.groupId);
    const BundleEventMeta* meta = GuiHead("Hour Competition", "edit hour competition", active->id, group, hourCompetition);
    if (!meta) return;
    hourCompetition.score.RenderField(state.score, [&](int score) { Run(AdmSetHCScoreCommand{meta->id, score}); }, {.width = 70});
    if (fakeEvents.Has(meta->id)) {
        Gui::Row row;
        Choose(!group.empty(), "no group", "has group"); // display only: a click changes nothing
        if (!group.empty()) Gui::Label(fmt::format("Fake group has {} players", app.Get<AdmCompetitions>().GetFakeGroupSize(app, *meta)));
    }
    Gui::Space(10);
}

void CompetitionEditors::GuiBoatRace() {
    const BundleEventMeta* active = app.game->events.GetFirstActive(EvtType::boatRace, app.player(), ServerTime::GetUtcNow());
    if (!active) return;
    Gui::Space(10);
    const std::optional<BoatRaceSession>& session = app.player().bundleEvents.Get(active->id).boatRace.currentSession;
    const BundleEventMeta* meta = GuiHead("Boat Race", "edit boat race", active->id, session ? GroupName(session->groupId) : "", boatRace);
    if (!meta) return;
    if (session) boatRace.score.RenderField(session->score, [&](int score) { Run(AdmSetBRScoreCommand{meta->id, score}); }, {.width = 70});
    if (fakeEvents.Has(meta->id)) {
        {
            Gui::Row row;
            Choose(session.has_value(), "no session", "has session"); // display only: a click changes nothing
            if (session) Gui::Label(fmt::format("Fake group has {} players", app.Get<AdmCompetitions>().GetFakeGroupSize(app, *meta) - 1));
        }
        if (raceGroup.first != meta->id)
            raceGroup = {meta->id, app.Get<AdmCompetitions>().CreateGroupEditor(app, *meta, BoatRaceEventState::levelsToWin)};
        if (session && raceGroup.second) raceGroup.second();
    }
    Gui::Space(10);
}
