#pragma once
#include "devconsole/AdmTab.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/gamedata/EventMetaDto.h"

inline constexpr float idWidth = 75, typeWidth = 110;            // of the columns of events

// Live events made in the console: the list, and the form in which one is made or changed. They run as if they stood in the
// events file, but need no game server.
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
    void Update();                                      // hands the form over, and opens it again as it is kept

    void GuiForm();
    void GuiTimes();
    void GuiDuration();
    void GuiTournament();
    void GuiTournamentGoals(TournamentDto& tournament);
    void GuiHourCompetition();
    void GuiBracelet();
    void GuiSegmentOffer();
    void GuiFirstTry();

    App& app;
    std::vector<std::shared_ptr<const EventMetaDto>> stored;
    std::optional<EventMetaDto> evt;                    // the form
    EventLifecycleValidationConfig validationConfig;    // of its type
    int goalKind = -1;                                  // of a tournament without goals yet; −1: not chosen
};
