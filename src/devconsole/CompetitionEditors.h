#pragma once
#include "devconsole/FakeEvents.h"

// Shows and changes the player's scores in the running competitions and, for competitions made in the console, the group of
// made-up players. Editors store an event's id, never a pointer to its state, which may be removed meanwhile.
class CompetitionEditors {
public:
    CompetitionEditors(App& app, const FakeEvents& fakeEvents) : app(app), fakeEvents(fakeEvents) {}
    void Gui();

private:
    struct Editor { // an editor that is open for one event
        std::optional<int> eventId;
        IntField score{"score"};
    };
    struct TournamentEditor : Editor {
        IntField league{"league"}, nextLeagueAdd{"next league add"}, fakeGroupSize{"fake group size", {}, true};
    };
    void GuiTournaments();
    void GuiTournament(const ActiveTournament& active);
    void GuiLeague(int kind, int highestLeague);
    void GuiFakeTournament(const ActiveTournament& active, const BundleEventMeta& meta);
    void FillTntFakeGroup(const ActiveTournament& active, const BundleEventMeta& meta, int count);
    void GuiHourCompetition();
    void GuiBoatRace();

    // Draws "[Boat Race 12], no group, fake" and a button that opens or closes the event's editor. Returns the event if its editor is
    // open, otherwise null.
    const BundleEventMeta* GuiHead(const char* kind, const char* open, int eventId, const std::string& group, Editor& editor);
    template<class Command> void Run(Command command) const { app.commands->ExecuteOrFail(std::move(command)); }

    App& app;
    const FakeEvents& fakeEvents;
    TournamentEditor tournament;
    Editor hourCompetition, boatRace;
    std::pair<int, AdmSection> raceGroup; // id of the race's event, and the editor of the race's group
};
