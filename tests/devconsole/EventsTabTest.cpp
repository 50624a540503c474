#include "commands/families/EventLifecycle.h"
#include "devconsole/AdmEventsTab.h"
#include "engine/scene/ComponentFields.h"
#include "foundation/EvtType.h"
#include "player/gamedata/Records.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/level/ScreensWorld.h"

namespace {

struct TabHolder : Component {
    std::optional<AdmEventsTab> tab;
    Vec2 position;
    void OnGui() override {
        Gui::ScrollView view(position, {1900, 1000});
        Gui::Try("tab", [&] { tab->OnGuiTab(); });
    }
};

// Keeps the events made in the console, and adds them to the game's list.
struct MadeEvents : AdmLiveEvents {
    explicit MadeEvents(TestGame& game) : game(game) {}
    bool IsAvailable() const override { return true; }
    std::vector<BundleEventMetaStatus> AdmGetStatuses() override {
        std::vector<BundleEventMetaStatus> statuses;
        for (auto& meta : *game.events) statuses.push_back({&meta});
        return statuses;
    }
    std::vector<std::shared_ptr<const EventMetaDto>> AdmLoadFakeEvents() override { return made; }
    void AdmUpdateFakeEvent(const EventMetaDto& event) override {
        AdmRemoveFakeEvent(event.id);
        made.push_back(std::make_shared<EventMetaDto>(event));
        game.events->push_back(MakeEventMeta(event, [](auto&) { return nullptr; }, [](auto&) {}));
    }
    void AdmRemoveFakeEvent(int id) override {
        std::erase_if(made, [=](auto& event) { return event->id == id; });
        std::erase_if(*game.events, [=](auto& event) { return event.id == id; });
    }
    TestGame& game;
    std::vector<std::shared_ptr<const EventMetaDto>> made;
};

struct Groups : AdmCompetitions {
    bool IsAvailable() const override { return true; }
    int GetFakeGroupSize(App&, const BundleEventMeta&) override { return static_cast<int>(table.size()); }
    void SetFakeTable(App&, const BundleEventMeta&, const std::vector<CompetitionTableRow>& rows) override { table = rows; }
    std::vector<CompetitionTableRow> table;
};

struct EventsTab : ScreensWorld {
    DeveloperHand hand;
    MadeEvents service{player};
    Groups groups;
    explicit EventsTab(const std::string& playerFields = "") : ScreensWorld(playerFields) {
        static const bool added = (ComponentTypes::Add<TabHolder>(), true);
        static_cast<void>(added);
        app.Register<AdmLiveEvents>(service);
        app.Register<AdmCompetitions>(groups);
        SceneObject::New("Console").Add<TabHolder>().tab.emplace(app, [] {});
    }
    const Player& Saved() { return player.player(); }
    const EventMetaDto& Made() { return *service.made.back(); }
    void Begin(int eventId) { player.commandsOld.Execute(ActivateBundleEventCommand{*player.liveEvents.GetBundleEventMeta(eventId)}); }
};

}

TEST_CASE("A new event can be saved without changes, and begins immediately") {
    struct Sample {
        const char *button, *name;
        bool hasPass;
        int minutes;
        bool tillEnd;
    };
    const Sample samples[] = {
        {"+ piggy", "fake-piggy-1", false, 0, false},          {"+ tournament", "fake-tournament-2", true, 0, false},
        {"+ bracelet", "fake-bracelet-3", false, 60, true},    {"+ hour competition", "fake-hourCompetition-4", true, 60, false},
        {"+ firsttry", "fake-firstTry-5", false, 60, true},    {"+ segmentOffer", "fake-segmentOffer-6", false, 60, true},
        {"+ boat race", "fake-boatRace-7", true, 0, false},    {"+ levelOfTheDay", "fake-levelOfTheDay-8", false, 0, false},
        {"+ happyTimes", "fake-happyTimes-9", false, 0, false}};
    EventsTab test;
    for (auto& [button, name, hasPass, minutes, tillEnd] : samples) {
        CAPTURE(button);
        test.hand.Press(button);
        test.hand.Press("Update");
        CHECK(test.Made().name == name);
        CHECK(test.Made().pass.empty() != hasPass);
        CHECK((test.Made().duration ? test.Made().duration->minutes : 0) == minutes);
        if (minutes) CHECK(test.Made().duration->tillEnd == tillEnd);
        const BundleEventMeta& meta = test.player.events->back();
        CHECK(meta.ValidateMeta() == "");
        CHECK(meta.start < ServerTime::GetUtcNow());
        test.hand.Press("Cancel");
    }
    test.hand.Press("remove"); // removes the first event
    CHECK(test.service.made.front()->id == -2);
}

TEST_CASE("A tournament's leagues, goals and end can be edited") {
    EventsTab test;
    test.hand.Press("+ tournament");
    test.hand.Press("+1", "leagues");
    test.hand.Press("group goals");
    test.hand.Press("add goal");
    test.hand.Press("personal goals");
    test.hand.Press("add goal");
    test.hand.Press("add goal");
    test.hand.Press("= now + 5 sec (passed)", "end");
    const TournamentDto& made = *test.Made().tournament;
    REQUIRE(made.leagues->size() == 4);
    CHECK(made.leagues->at(2).placeUp == 3);
    CHECK(made.leagues->back().rewards->front().rewards->front().simple->count == 2000);
    CHECK(made.groupGoals.empty());
    CHECK(made.personalGoals.back().goal == 300);
    CHECK(test.player.events->back().IsPassed(ServerTime::GetUtcNow()));
    test.hand.Press("-1", "leagues");
    test.hand.Press("Update");
    CHECK_FALSE(test.Made().tournament->leagues->back().placeUp);

    test.hand.Type("start", "yesterday");
    test.hand.Press("Update"); // the start can't be read, so the form stays as it is
    CHECK(test.hand.Field("start") == "yesterday");
    CHECK(test.TakeErrors().size() == 1);

    test.hand.Press("Cancel");
    test.hand.Press("+ tournament"); // a new tournament has neither personal nor group goals yet
    CHECK_FALSE(test.hand.Sees("add goal"));
}

TEST_CASE("The player's progress in an event can be changed and deleted") {
    EventsTab test;
    const int id = static_cast<int>(EvtType::levelOfTheDay);
    test.Begin(id);
    auto state = [&]() -> const EventState& { return test.Saved().bundleEvents.Get(id); };
    test.hand.Press("edit state");
    test.hand.Type("rewards taken", "1, 5");
    test.hand.Press("apply", "rewards taken");
    CHECK(state().rewardsTaken == std::vector{1, 5});
    test.hand.Press("-", "stepState");
    CHECK(state().levelOfTheDay.stepState == StepState::eventStarted);
    for (int i = 0; i < 4; ++i) test.hand.Press("+", "stepState");
    CHECK(state().levelOfTheDay.stepState == StepState::stepFailed);
    test.hand.Press("+", "stepState");
    CHECK(state().levelOfTheDay.stepState == StepState::eventStarted);
    test.hand.Press("clear state");
    CHECK_FALSE(test.Saved().bundleEvents.Contains(id));
    CHECK_FALSE(test.hand.Sees("rewards taken"));
}

TEST_CASE("A tournament made in the console gets a league, a score and a group of made-up players") {
    EventsTab test(R"("social":{"nick":"Nell","avatarEmbedded":3})");
    test.hand.Press("+ tournament");
    test.hand.Press("Update");
    test.hand.Press("Cancel");
    test.Begin(-1);
    test.hand.Press("add active tournament");
    test.hand.Press("edit tournament");
    for (auto& [league, expected] : {std::pair("3", 3), {"4", 3}, {"0", 3}}) {
        test.hand.Type("league", league);
        test.hand.Press("apply", "league");
        CHECK(test.Saved().tournaments.GetPersistentLeagueNum(1) == expected);
    }
    test.hand.Type("score", "150");
    test.hand.Press("apply", "score");
    test.hand.Press("has group");
    test.hand.Type("fake group size", "5");
    test.hand.Press("apply", "fake group size");
    REQUIRE(test.groups.table.size() == 5);
    CHECK(test.groups.table[0].nick == "Nell");
    CHECK(test.groups.table[0].score == 150);
    CHECK(test.groups.table[4].userId == "fakeUserId-4");
    for (size_t i = 1; i < 5; ++i) CHECK((test.groups.table[i].score >= 100 && test.groups.table[i].score <= 500));
    CHECK(test.hand.Sees("Fake group has 5 players"));
    test.hand.Press("no group");
    CHECK_FALSE(test.Saved().tournaments.GetActive(-1)->groupId);

    test.hand.Press("remove");
    // The event gets a new id, because the player's state still contains -1.
    test.hand.Press("+ bracelet");
    CHECK(test.hand.Field("id") == "-2");
}
