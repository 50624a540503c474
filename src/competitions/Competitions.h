#pragma once
#include <set>
#include "competitions/FakeGroups.h"
#include "ui/events/UIEventManager.h"

// The groups of all competitions: one service for each event, kept as long as the game runs.
class Competitions : public UIEventSubscriber {
public:
    explicit Competitions(App& app);
    static Competitions& Of(const App& app);

    GroupService& Service(const BundleEventMeta& meta);
    FakeGroupService& Fake(const BundleEventMeta& meta); // returns the simulated group, for the developer console
    // Sends how the player's score grew. No code waits for the reply, and the data may get lost.
    void SendTracks(const BundleEventMeta& meta, const std::string& groupId, const std::vector<ScoreStamp>& tracks);

    struct ShownRace { // what the player has seen of a boat race
        DateTime start;
        std::map<std::string, int> scores; // scores by the ids of the players
    };
    std::map<int, ShownRace> shownRaces; // boat races by the ids of their events
    std::set<std::string> loggedReasons; // why events had no button, as logged so far

    void OnUiEvent(const UIEvent& event) override;

private:
    App& app;
    FakeGroupFile tournaments, hours, races;
    std::map<std::pair<int, EvtType>, std::unique_ptr<GroupService>> services; // the console may reuse an id for an event of another type
};
