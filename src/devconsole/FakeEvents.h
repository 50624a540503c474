#pragma once
#include "devconsole/AdmTab.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/gamedata/EventMetaDto.h"

inline constexpr float idWidth = 75, typeWidth = 110; // widths of columns in lists of events

// Live events made in the console: the list of them, and the form to create or change one. They run as if they were in the events file,
// but need no game server.
class FakeEvents {
public:
    explicit FakeEvents(App& app) : app(app) { Load(); }
    void Gui();
    bool Has(int eventId) const;

private:
    void Load();
    void GuiList();
    void GuiNewEvents();
    void Begin(EvtType type);
    void Update(); // stores the event, and fills the form with what was stored

    void GuiForm();
    void GuiStart();
    void GuiPass();
    void GuiDuration();
    void GuiEnd();
    void GuiTournament();
    void GuiTournamentGoals(TournamentDto& tournament);
    void GuiHourCompetition();
    void GuiBracelet();
    void GuiSegmentOffer();
    void GuiFirstTry();

    App& app;
    std::vector<std::shared_ptr<const EventMetaDto>> stored;
    std::optional<EventMetaDto> evt;                 // the event that the form shows; empty while the form is closed
    EventLifecycleValidationConfig validationConfig; // the rules for the event's type
    int goalKind = -1;                               // kind of goals for a tournament that has no goals yet; −1: not chosen
};
