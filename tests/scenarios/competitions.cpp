#include "competitions/Competitions.h"
#include <fmt/ranges.h>
#include "app/PlayerRights.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/HourScreens.h"
#include "competitions/Rivals.h"
#include "competitions/TntLeaderboard.h"
#include "foundation/CollectionUtils.h"
#include "foundation/EvtType.h"
#include "social/EditProfilePopup.h"
#include "tests/helpers/Way.h"
#include "ui/rewards/PrizeBoxes.h"

// A season of competitions: a week's tournament, two hour competitions and two boat races. The player wins the first hour competition
// and the first race, and loses the second ones.

namespace {

enum Day { monday, tuesday, thursday = 3, friday, nextMonday = 7, nextTuesday }; // days since 3 October 2022

struct Competitor : ScriptedPlayer {
    explicit Competitor(const ScriptedPlayer& player) : ScriptedPlayer(player) {}

    const Player& Me() const { return game->playerProxy.Get(); }
    const EventState& State(const BundleEventMeta& meta) const { return Me().bundleEvents.Get(meta.id); }
    BundleEventMeta Running(EvtType type) const {
        if (const BundleEventMeta* meta = game->context.events.GetFirstActive(type, Me(), ServerTime::GetUtcNow())) return *meta;
        throw Error("There is no " + EnumName(type));
    }

    static DateTime TimeOf(Day day, int hour) { return DateTime::Of(2022, 10, 3) + TimeSpan::FromHours(24 * day + hour); }
    void ComeAt(Day day, int hour) {
        StartAgain(static_cast<float>((TimeOf(day, hour) - ServerTime::GetUtcNow()).TotalHours()));
        Unseen([this] { ToMap(); });
        Wait("the live events", [this] { return game->liveEvents.loaded; });
        Rest();
        Show("town");
    }

    // ---- the map
    void Leave(const BasePopup& popup) override {
        if (!Look(popup)) return;
        if (dynamic_cast<const TntMinGoalTaskPopup*>(&popup)) TakeGoals([&] { Wait<BlueBoxRewardsScreen>(); });
        else if (auto* profile = dynamic_cast<const EditProfilePopup*>(&popup)) {
            Tap(*profile->input);
            Type("Clover");
            Tap(*profile->okBtn);
        } else Unseen([&] { ScriptedPlayer::Leave(popup); });
    }
    void Unseen(const std::function<void()>& act) { // without pictures, because other playthroughs save the same ones
        const auto show = std::exchange(onShow, {});
        act();
        onShow = show;
    }
    bool Look(const BasePopup& popup) { // saves a picture of each kind of popup; false: it has closed by itself
        const Ref<const BasePopup> still = &popup;
        const std::string name = popup.ToString();
        Frames(1.5f);
        if (still && seen.insert(name).second) Show(name);
        return still.get();
    }
    std::set<std::string> seen;
    static const BasePopup* TopPopup() {
        const BasePopup* top = nullptr;
        for (auto* popup : World::FindAll<CommonPopup>())
            if (popup->State() == UITaskState::running) top = popup;
        return top;
    }
    void Close(const BasePopup& popup) {
        const Btn* way = nullptr;
        Wait("a button that closes " + popup.ToString(), [&] {
            for (const char* name : {"continueBtn", "okBtn", "closeBtn", "claimContinueBtn", "selfBtn"})
                for (auto* button : popup.object->GetAllInChildren<Btn>())
                    if (!way && button->object->name == name && button->object->IsActiveInTree()) way = button;
            return way;
        });
        Tap(*way);
    }

    // Opens a popup by its button in the town.
    template<class T, class Button> T& Open() {
        Rest();
        const Button* button = nullptr;
        Wait(std::string(TypeName<Button>()), [&] { return button = World::FindFirst<Button>(); });
        Tap(*button);
        T& popup = Wait<T>();
        Look(popup);
        return popup;
    }
    // Opens the explanation that a "?" button shows, and closes it again.
    void Ask(const Btn& button) {
        Tap(button);
        Frames(1.5f);
        const BasePopup& answer = *TopPopup();
        Show(answer.ToString() + "-asked");
        Close(answer);
        Frames(1);
    }
    // Shows what a chest or a medal contains.
    void Peek(const Btn& button, const std::string& name) {
        Tap(button);
        Frames(0.5f);
        const auto* tooltip = World::FindFirst<SimpleFlexibleRewardsTooltip>();
        if (!tooltip) throw Error("No tooltip shows what " + button.object->Path() + " contains");
        Show(name);
        for (const Drawable* part : tooltip->object->GetAllInChildren<Drawable>()) {
            const Rect place = part->GetRectTransform().WorldRect();
            if (part->object->IsActiveInTree() && !IsOnScreen(place.Center())) throw Error(name + " is partly outside the screen");
        }
        TapAt(PlaceOf(button)); // a tap anywhere closes the tooltip
        Frames(0.3f);
    }
    // Drags the list with a finger; the player's own row must stay visible.
    void Pull(TntTable& table) {
        const Vec2 middle = PlaceOf(*table.scroll);
        const float before = table.scroll->content->AnchoredPosition().y;
        Drag(middle, middle + Vec2(0, 330));
        Frames(1);
        Show("table-pulled");
        if (std::abs(table.scroll->content->AnchoredPosition().y - before) < 300) throw Error("The table doesn't follow the finger");
        const Rect seen = table.scroll->viewport->WorldRect(), own = table.VisibleOwnRow().GetRectTransform().WorldRect();
        if (!seen.Contains(own.Center())) throw Error("The player's own row is out of sight");
    }
    void SeePanel(const std::string& name) {
        Rest();
        Unseen([this] { Wait("a level", [this] { return DoTown(); }, 600); });
        auto& level = Wait<BuildingAvailablePopup>();
        Frames(1.5f);
        Show(name);
        Tap(*level.closeBtn);
        Rest();
    }
    void Win(int levels) {
        for (int i = 0; i < levels; ++i) {
            Rest();
            Unseen([this] { WinLevel(); });
        }
        Rest();
    }
    void WinAndSee() { // saves a picture of the points that the level has brought in each competition
        const auto show = std::exchange(onShow, [this, show = onShow](const std::string& moment) {
            if (moment == "win") Frames(0.9f), show ? show("level-won") : void();
        });
        Rest();
        WinLevel();
        onShow = show;
        Rest();
    }

    // ---- prizes: the player must get each one exactly once
    void Claim(const std::function<void()>& act, const std::function<std::vector<Reward>()>& won) {
        const auto before = Items();
        act();
        const auto after = Items();
        std::map<ItemId, int> expected;
        for (const Reward& reward : won())
            if (reward.type == RewardType::Item) expected[reward.itemId] += reward.amount;
        for (auto [item, came] : after) {
            came -= before.at(item);
            prizesLost += came < expected[item];
            prizesRepeated += came > expected[item];
        }
    }
    std::map<ItemId, int> Items() const {
        std::map<ItemId, int> all;
        for (ItemId item : EnumValues<ItemId>()) all[item] = Me().items.GetAmount(item);
        return all;
    }
    // Like Claim, but for a tournament: expects the prizes of all goals and places that the player takes during `act`.
    void TakeGoals(const std::function<void()>& act) {
        const BundleEventMeta meta = Running(EvtType::tournament);
        const Tournament& rules = *meta.tournament;
        const auto before = State(meta).rewardsTaken;
        const auto league = Leagues::Find(rules, Me().tournaments.GetPersistentLeagueNum(rules.kind));
        Claim(act, [&] {
            std::vector<Reward> won;
            for (const int taken : State(meta).rewardsTaken) {
                if (Contains(before, taken)) continue;
                auto add = [&](const UnresolvedRewardList& list) {
                    std::ranges::copy(State(meta).Draw(list, taken), std::back_inserter(won));
                };
                if (taken == TournamentRules::finalPrizeKey) add(rules.GetFinalReward(league->num, place)->rewards);
                if (taken == rules.minGoal->goal) add(rules.minGoal->rewards);
                for (auto* ladder : {&rules.personalGoals, &rules.groupGoals})
                    for (auto& goal : *ladder)
                        if (goal.goal == taken) add(goal.rewards);
            }
            return won;
        });
    }
    int PlaceIn(const BundleEventMeta& meta, const std::string& groupId, int score) const {
        return GroupTables::PlaceOf(Competitions::Of(game->app).Service(meta).GetSortedTable(groupId, score), Me().userId);
    }
    int prizesLost = 0, prizesRepeated = 0;
    int place = 0; // the player's last known place in the tournament

    // ---- competitions
    void JoinTournament();
    void SeeTable();
    void EndTournament();
    void BeginHour();
    void WinHour();
    void EndHour(bool isFirst);
    void BeginRace(bool wins);
    void SeeMedal(); // checks the tooltip of the medal beside the player's boat
    void EndRace(int place);
    int tournaments = 0, hours = 0, races = 0;
};

// Wins levels until the player has reached the tournament's first goal. That takes about a dozen levels, with bad luck a few more.
void Competitor::JoinTournament() {
    const BundleEventMeta meta = Running(EvtType::tournament);
    Close(Open<TntMinGoalTaskPopup, TournamentEventBtn>());
    for (int i = 0; i < 30 && !TournamentRules::HasJoined(State(meta)); ++i) Win(1);
    if (!TournamentRules::HasJoined(State(meta))) throw Error("Thirty won levels weren't enough for the tournament's first goal");
}
// Opens the table and takes all prizes that are due.
void Competitor::SeeTable() {
    Rest();
    TakeGoals([&] {
        Open<TntLeaderboardPopup, TournamentEventBtn>();
        const BundleEventMeta meta = Running(EvtType::tournament);
        const ActiveTournament active = *Me().tournaments.GetActive(meta.id);
        Wait("the table", [&] { return place = PlaceIn(meta, std::to_string(active.groupId.value()), active.score); });
        for (int quiet = 0; quiet < 50; ++quiet) {
            Frames(0.1f);
            const BasePopup* popup = TopPopup();
            if (!popup || dynamic_cast<const TntLeaderboardPopup*>(popup)) continue;
            if (Look(*popup)) Close(*popup);
            quiet = 0;
        }
        auto& table = *World::FindFirst<TntLeaderboardPopup>();
        Show(fmt::format("table-{}", place));
        if (seen.insert("the table's corners").second) {
            if (place <= 10) Peek(*table.table->VisibleOwnRow().itemTooltipBtn, "prize-of-a-place");
            Peek(*table.groupGoal->goalIcons.back(), "prize-of-a-goal");
            Pull(*table.table);
            for (auto& button : {table.infoBtn, table.personalGoal->goalBtnInfo, table.groupGoal->goalBtnInfo}) Ask(*button);
        }
        Close(table);
        Rest();
    });
}
void Competitor::EndTournament() {
    const BundleEventMeta meta = Running(EvtType::tournament);
    const int league = Me().tournaments.GetPersistentLeagueNum(meta.tournament->kind);
    SeeTable();
    if (!State(meta).finished) throw Error("The tournament isn't over");
    if (Me().tournaments.GetPersistentLeagueNum(meta.tournament->kind) != league + 1) throw Error("The player is still in the same league");
    ++tournaments;
}

void Competitor::BeginHour() {
    auto& begin = Open<HourCompetitionStartPopup, HourCompetitionEventBtn>();
    Claim([&] { Tap(*begin.startBtn), Frames(2); }, [] { return HourCompetitionConstants::StartRewards(); });
    Rest();
    SeePanel("level-in-an-hour");
}
// Wins levels until no rival can catch up any more.
void Competitor::WinHour() {
    const BundleEventMeta meta = Running(EvtType::hourCompetition);
    const DateTime start = State(meta).GetStarted(meta).value();
    int best = 0;
    for (int second = -5; second <= 5; ++second) // a server's clock may differ by some seconds, and with it the rivals' scores
        best = std::max(best, Rivals::At(meta, start + TimeSpan::FromSeconds(second), start + TimeSpan::FromHours(1)).front().score);
    while (State(meta).hourCompetition.score <= best) Win(1);
}
void Competitor::EndHour(bool isFirst) {
    auto& end = Open<HourCompetitionFinishedPopup, HourCompetitionEventBtn>();
    const BundleEventMeta meta = Running(EvtType::hourCompetition);
    const auto& hour = State(meta).hourCompetition;
    Wait("the table", [&] { return PlaceIn(meta, hour.groupId.value(), hour.score); });
    if ((PlaceIn(meta, hour.groupId.value(), hour.score) == 1) != isFirst)
        throw Error(fmt::format("The player is on the wrong place after an hour competition, with {} points", hour.score));
    Frames(1);
    Show(isFirst ? "hour-won" : "hour-lost");
    if (isFirst) Peek(*end.table->self->firstPlaceGift, "prize-of-an-hour");
    Claim([&] { Close(end), Frames(2); },
          [=]() -> std::vector<Reward> {
              if (isFirst) return HourCompetitionConstants::FirstPlaceRewards();
              return {};
          });
    Rest();
    ++hours;
}

void Competitor::BeginRace(bool wins) {
    auto& popup = Open<BoatRaceStartPopup, BoatRaceEventBtn>();
    const BundleEventMeta meta = Running(EvtType::boatRace);
    // Returns how many prizes are still free on the last evening if the race begins `secondsLater` from now.
    auto prizesLeft = [&](int secondsLater) {
        const GroupTable rivals = Rivals::At(meta, ServerTime::GetUtcNow() + TimeSpan::FromSeconds(secondsLater), TimeOf(nextTuesday, 19));
        return BoatRaceConstants::prizes - std::ranges::count(rivals, BoatRaceConstants::levelsToWin, &CompetitionTableRow::score);
    };
    if (!wins) Wait("rivals who take all prizes", [&] { return prizesLeft(0) <= 0 && prizesLeft(1) <= 0 && prizesLeft(2) <= 0; }, 600);
    if (wins) Peek(*popup.object->GetInChildren<BoatRaceWinPlate>()->tooltipBtn, "prize-to-win");
    Tap(*popup.startBtn);
    const auto& race = Wait<BoatRaceLeaderboardPopup>();
    Wait("the boats", [&] { return race.leaderboardItemsPane->IsActive(); });
    Rest();
}
void Competitor::SeeMedal() {
    auto& race = Open<BoatRaceLeaderboardPopup, BoatRaceEventBtn>();
    Peek(*race.self->placeMarker->selfBtn, "prize-of-a-medal");
    Close(race);
    Rest();
}
void Competitor::EndRace(int place) {
    auto& race = Open<BoatRaceLeaderboardPopup, BoatRaceEventBtn>();
    if (place <= BoatRaceConstants::prizes) {
        Wait("the prize", [&] { return race.claimBtn->object->IsActive(); });
        Frames(2);
        Show("prize-waits");
        Peek(*race.self->winPlate->tooltipBtn, "prize-of-a-race");
        Claim([&] { Tap(*race.claimBtn), Wait<BlueBoxRewardsScreen>(); }, [=] { return BoatRaceConstants::Rewards(place); });
    } else {
        Frames(6);
        Show("race-lost");
        if (!State(Running(EvtType::boatRace)).boatRace.currentSession->ended) throw Error("The race isn't over");
        Close(race);
    }
    Rest();
    ++races;
}

std::string Play(ScriptedPlayer& origin) {
    Competitor player(origin);
    player.onShow = [show = origin.onShow](const std::string& moment) {
        // Leaves out the picture "pointer", a hint about the first room, because other playthroughs already save it.
        if (show && moment != "pointer") show(moment);
    };
    AbTestModuleImpl::AdmOverrideCohort(2); // with an events server, only this A/B test group gets hour competitions
    player.ComeAt(monday, 10);
    player.JoinTournament();
    player.ComeAt(tuesday, 10);
    player.BeginHour();
    player.WinHour();
    player.ComeAt(tuesday, 12);
    player.EndHour(true);
    player.ComeAt(thursday, 10);
    player.BeginRace(true);
    player.Win(1);
    player.SeeMedal();
    player.Win(14);
    player.EndRace(1);
    player.BeginRace(false);
    player.Win(1);
    player.SeePanel("level-in-a-race");
    player.ComeAt(friday, 10);
    player.BeginHour();
    player.WinAndSee();
    player.ComeAt(friday, 12);
    player.EndHour(false);
    player.SeeTable();
    player.ComeAt(nextMonday, 10);
    player.EndTournament();
    player.ComeAt(nextTuesday, 19);
    player.EndRace(4);
    return fmt::format("{} tournament, {} hours, {} races, {} prizes lost, {} repeated", player.tournaments, player.hours, player.races,
                       player.prizesLost, player.prizesRepeated);
}

// ---- for ./run kill, which kills the game while it gives prizes. Commands add the points, which is faster than playing

void Collect(ScriptedPlayer& origin) {
    Competitor player(origin);
    auto tournament = [&](int points) {
        player.game->commandsOld.Execute(UpdateTOScoreCommand{player.Running(EvtType::tournament).id, points});
    };
    player.ComeAt(monday, 10);
    const Tournament rules = *player.Running(EvtType::tournament).tournament;
    tournament(rules.minGoal->goal);
    player.StartAgain();
    player.AllOrNothing("joining the tournament", [&] { player.ToMap(), player.Rest(); });
    tournament(rules.personalGoals.front().goal - rules.minGoal->goal); // just enough points for the first personal goal
    player.AllOrNothing("the box of a goal", [&] { player.SeeTable(); });

    player.ComeAt(tuesday, 10);
    player.AllOrNothing("the gift of an hour", [&] { player.BeginHour(); });
    player.game->commands.ExecuteOrFail(HCAddScoreCommand{player.Running(EvtType::hourCompetition).id, 9999, ServerTime::GetUtcNow()});
    player.ComeAt(tuesday, 12);
    player.AllOrNothing("the prize of an hour", [&] { player.EndHour(true); });

    player.ComeAt(thursday, 10);
    player.BeginRace(true);
    for (int i = 0; i < BoatRaceConstants::levelsToWin; ++i)
        player.game->commands.ExecuteOrFail(BRAddScoreCommand{player.Running(EvtType::boatRace).id, 1, ServerTime::GetUtcNow()});
    player.AllOrNothing("the prize of a race", [&] { player.EndRace(1); });

    tournament(rules.personalGoals.back().goal);
    player.ComeAt(nextMonday, 10);
    const EventState& state = player.State(player.Running(EvtType::tournament));
    player.AllOrNothing("the first box after the end",
                        [&] { player.Tap(*World::FindFirst<TournamentEventBtn>()), player.Wait<BlueBoxRewardsScreen>(); });
    auto leaveBox = [&] { player.Close(player.Wait<BlueBoxRewardsScreen>()), player.WaitUntilGone<BlueBoxRewardsScreen>(); };
    while (state.rewardsTaken.back() != TournamentRules::finalPrizeKey)
        player.AllOrNothing("the next box", [&] { leaveBox(), player.Wait<BlueBoxRewardsScreen>(); });
    leaveBox();
    player.AllOrNothing("another league", [&] { player.Close(player.Wait<TntLeaderboardPopup>()), player.Rest(); });
}
std::string Prizes(ScriptedPlayer& player) {
    const Player& me = player.game->playerProxy.Get();
    JsonValue all = JsonValue::Object(), events = JsonValue::Object();
    for (ItemId item : EnumValues<ItemId>())
        if (int amount = me.items.GetAmount(item)) all[ItemIdTools::Name(item)] = amount;
    for (auto& event : me.bundleEvents.All())
        if (event.finished || !event.rewardsTaken.empty())
            events[std::to_string(event.id)] = fmt::format("{}{}", fmt::join(event.rewardsTaken, " "), event.finished ? " finished" : "");
    all["lives until"] = me.ToDto().lives.unlimitedLivesTimeEnd.value_or(0);
    all["league"] = me.tournaments.GetPersistentLeagueNum(1);
    all["events"] = events;
    return all.ToText();
}

const Way competitions(
    {.begins = {.level = 40, .coins = 50'000, .lives = 5, .items = {{ItemId::bomb, 99}, {ItemId::rocket, 99}, {ItemId::rainbow, 99}}},
     .ends = "1 tournament, 2 hours, 2 races, 0 prizes lost, 0 repeated",
     .play = Play,
     .playForKills = Collect,
     .comeBack = [](ScriptedPlayer& player) { player.Wait("the start screen", [] { return World::FindFirst<AppStartScreen>(); }); },
     .look = Prizes});

}
