#include "events/competitions/Competitions.h"
#include "commands/sync/ServerCommands.h"
#include "events/competitions/GroupClient.h"
#include "events/competitions/Rivals.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/adm/AdmServices.h"
#include "ui/events/UIEvents.h"

// Where nobody has plugged in the feature there are no groups: whoever asks has made a mistake.
struct CompetitionsSlot {
    std::unique_ptr<Competitions> competitions;
};
Competitions& Competitions::Of(const App& app) { return *app.Get<CompetitionsSlot>().competitions; }

Competitions::Competitions(App& app)
    : app(app), tournaments(app, "fake-tournament-table.json"), hours(app, "fake-hour-competition-table.json"), races(app, "fake-boat-race-table.json") {
    Subscribe();
}

GroupService& Competitions::Service(const BundleEventMeta& meta) {
    auto& service = services[meta.id];
    if (service) return *service;
    FakeGroupFile& file = meta.tpe == EvtType::tournament ? tournaments : meta.tpe == EvtType::boatRace ? races : hours;
    if (meta.fake) service = std::make_unique<FakeGroupService>(app, meta, file);
    else if (meta.tpe == EvtType::tournament) service = std::make_unique<TournamentServiceImpl>(app, meta);
    else service = std::make_unique<SmallGroupClient>(app, meta);
    return *service;
}
FakeGroupService& Competitions::Fake(const BundleEventMeta& meta) { return dynamic_cast<FakeGroupService&>(Service(meta)); }

// Without a server nobody puts the player into a tournament's group. It happens once the first goal is reached: one that
// passed with a group would keep its button and shut out the next of its kind.
void Competitions::OnUiEvent(const UIEvent& event) {
    const auto* running = event.As<BundleActiveEvent>();
    if (!running || running->tpe != EvtType::tournament || !Rivals::Has(running->activeEvent.meta)) return;
    const BundleEventMeta& meta = running->activeEvent.meta;
    const ActiveTournament* active = app.player().tournaments.GetActive(meta.id);
    if (active && !active->groupId && meta.tournament && meta.tournament->minGoal && active->score >= meta.tournament->minGoal->goal)
        app.commands->ExecuteOrFail(ServerAssignTntGroupCommand{meta.id, 1});
}

struct HarbourAdmCompetitions : AdmCompetitions {
    bool IsThere() const override { return true; }
    int GetFakeGroupSize(App& app, const BundleEventMeta& event) override { return static_cast<int>(Competitions::Of(app).Fake(event).Rows().size()); }
    void SetFakeTable(App& app, const BundleEventMeta& event, const GroupTable& rows) override { Competitions::Of(app).Fake(event).SetTable(rows); }
    AdmSection CreateGroupEditor(App& app, const BundleEventMeta& event, int maxScore) override {
        return [&service = Competitions::Of(app).Fake(event), maxScore] { service.AdmEditFakeGroup(maxScore); };
    }
};

Feature CompetitionsFeature() {
    return {.plugIn = [](App& app) {
        app.Plug<CompetitionsSlot>(std::make_shared<CompetitionsSlot>(std::make_unique<Competitions>(app)));
        app.Plug<AdmCompetitions>(std::make_shared<HarbourAdmCompetitions>());
    }};
}
