#pragma once
#include "devconsole/CompetitionEditors.h"
#include "devconsole/FakeEvents.h"

// Shows the live events with the player's progress in each, events made in the console, and the groups of competitions. Between frames,
// editors store an event's id and never a pointer to its state, which may be removed meanwhile.
class AdmEventsTab : public AdmTab {
public:
    AdmEventsTab(App& app, const HideAdm& hideAdm) : AdmTab(app, hideAdm), fakeEvents(app), competitions(app, fakeEvents) {}
    std::string GetName() const override { return "Events"; }
    void OnGuiTab() override;

private:
    void GuiBundles();
    void GuiEventRow(const BundleEventMetaStatus& status);
    void GuiEditEventState(const BundleEventMeta& meta, const EventState& state);
    void GuiLevelOfTheDay(const EventState& state);
    using Change = std::function<void(Player&, EventState&)>;
    void ChangeState(Change change) const; // changes the event that is being edited

    FakeEvents fakeEvents;
    CompetitionEditors competitions;
    std::optional<int> editState; // id of the event whose editor is open
    struct StateFields {
        IntArrayField animationsShown{"animations shown"}, rewardsTaken{"rewards taken"}, boughtProducts{"bought products"};
        BoolField finished{"finished"};
        IntField activeStep{"activeStep"}, dayIndex{"dayIndex"}, failsCounter{"failsCounter"};
    } fields;
};
