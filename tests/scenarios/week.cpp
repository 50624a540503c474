#include "commands/families/Adm.h"
#include "commands/families/TownCommands.h"
#include "events/Bracelet.h"
#include "events/DailyGift.h"
#include "events/FirstTryPopup.h"
#include "events/HappyTimes.h"
#include "events/LevelOfTheDay.h"
#include "events/LevelOfTheDayStart.h"
#include "events/WheelOfFortunePopup.h"
#include "foundation/EvtType.h"
#include "level/LevelQuestions.h"
#include "tests/helpers/Way.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Reports.h"

// A week of live events, for a player who comes every morning, has won 40 levels, has begun a room, and last paid months ago.

namespace {

constexpr const char* days[] = {"monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday"};

struct Customer : UserAnalyticsManager {
    UserAnalyticsDto profile{.lastPurchaseDate = "2022-06-01T00:00:00Z"};
    void GetDataOnReady(const Referable*, std::function<void(const UserAnalyticsDto&)> callback) override { callback(profile); }
};

struct WeekPlayer : ScriptedPlayer {
    explicit WeekPlayer(const ScriptedPlayer& player) : ScriptedPlayer(player) {}
    int daysWon = 0, daysLost = 0, gifts = 0, spins = 0, boxes = 0;

    const Player& Me() const { return game->playerProxy.Get(); }
    template<class T> static T* Open() { // null if it isn't open, or still waits until other popups are closed
        T* popup = World::FindFirst<T>();
        return popup && popup->UITask::State() == UITaskState::running ? popup : nullptr;
    }
    // Saves no pictures of levels, except one of each day's first win.
    void Show(const std::string& moment) override {
        if (moment == "win" && !std::exchange(hasShownWin, true)) {
            Frames(0.6f); // until the events have received their points for the level
            ScriptedPlayer::Show(today + "-win");
        } else if (!today.empty() && moment.starts_with(today)) {
            ScriptedPlayer::Show(moment);
        }
    }
    void Morning(int day);
    void Begin(float hoursLater = 0);
    void Settle();
    void PlayLevelOfTheDay(bool lose);
    void CollectCharms();
    void CollectKeys();
    void TurnTheWheel();
    size_t Taken(EvtType type) const;

private:
    bool TakePrize();
    bool TakeWhatIsOpen();
    void PassTime(float seconds) const { // in the longest frames that the clock allows
        for (float passed = 0; passed < seconds; passed += Clock::longestFrame) Engine::Frame(Clock::longestFrame);
    }
    std::string today;
    bool hasShownWin = false;
    Customer customer;
};

// Starts the game at half past eight, UTC.
void WeekPlayer::Morning(int day) {
    const DateTime now(Device::UtcTicks()), monday = DateTime::Of(2022, 10, 3, 8, 30);
    today = days[day];
    hasShownWin = false;
    Begin(static_cast<float>((monday + TimeSpan::FromDays(day) - now).TotalHours()));
    Settle();
    Show(today + "-town");
}
void WeekPlayer::Begin(float hoursLater) {
    if (!Me().roomDecors.HasRoom(RoomDecors::firstRoomId))
        game->commands.ExecuteOrFail(ActivateRoomDecorCommand{RoomDecors::firstRoomId, ServerTime::GetUtcNow()});
    StartAgain(hoursLater);
    game->app.Register<UserAnalyticsManager>(customer);
    ToMap();
}

// Takes the prizes and closes the popups that open by themselves, until nothing covers the map.
void WeekPlayer::Settle() {
    int turns = 0;
    for (float quiet = 0; quiet < 1.5f; quiet += 0.1f) {
        if (++turns > 3000) throw Error("The map is still covered after 5 minutes");
        Frames(0.1f);
        if (TakeWhatIsOpen()) quiet = 0;
    }
}
bool WeekPlayer::TakePrize() {
    if (auto* screen = Open<SimpleRewardsScreen>()) {
        Frames(0.8f);
        Show(today + "-prize");
        Tap(*screen->okBtn);
        WaitUntilGone<SimpleRewardsScreen>();
    } else if (auto* box = Open<BlueBoxRewardsScreen>()) {
        Frames(2.5f);
        Show(today + "-box");
        Tap(*box->okBtn);
        WaitUntilGone<BlueBoxRewardsScreen>();
    } else {
        return false;
    }
    return true;
}
bool WeekPlayer::TakeWhatIsOpen() {
    if (TakePrize()) return true;
    if (auto* gift = Open<DailyGiftPopup>()) {
        Frames(2.2f);
        if (gifts == 1) Show(today + "-gift"); // one picture is enough
        AllOrNothing("a daily gift", [&] {
            Tap(*gift->Cards()[2]->button);
            Frames(1.8f);
            if (gifts == 1) Show(today + "-gift-turned");
            Tap(*gift->okBtn);
            WaitUntilGone<DailyGiftPopup>();
        });
        ++gifts;
    } else if (auto* happy = Open<HappyTimesPopup>()) {
        Show(today + "-happy-times");
        Tap(*happy->okBtn);
        WaitUntilGone<HappyTimesPopup>();
    } else if (auto* charms = Open<BraceletPopup>()) {
        if (charms->closeBtn->object->IsActiveInTree()) Tap(*charms->closeBtn);
    } else if (auto* pier = Open<LevelOfTheDayPopup>()) {
        if (pier->closeBtn->object->IsActiveInTree()) Tap(*pier->closeBtn);
    } else if (auto* comix = Open<TutorialComix>()) {
        ReadComic(*comix);
    } else if (auto* other = Opened()) {
        Leave(*other);
    } else {
        auto* town = World::FindFirst<TownMain>();
        return town && town->IsBusy();
    }
    return true;
}

void WeekPlayer::PlayLevelOfTheDay(bool lose) {
    Tap(*Wait<LevelOfTheDayEventBtn>().rootClickable);
    auto& pier = Wait<LevelOfTheDayPopup>();
    Show(today + "-pier");
    for (auto* day : pier.object->GetAllInChildren<LevelOfTheDayStepBtn>())
        if (day->playBtn->object->IsActiveInTree()) Tap(*day->playBtn);
    auto* start = &Wait<LevelOfTheDayStartMatch3Popup>();
    for (;;) {
        Show(today + "-tries");
        if (!lose) TakeBoosters(*start->boosterPanel);
        Tap(*start->mainBtn);
        WaitForLevel();
        End end = PlayBoard(lose);
        while (end == End::outOfMoves && !lose && BuyMoves()) end = PlayBoard();
        if (end == End::won) break;
        GiveUp();
        start = &Wait<LevelOfTheDayStartMatch3Popup>();
        if (start->boosterPanel->object->IsActive()) continue;
        Show(today + "-no-tries-left");
        Tap(*start->mainBtn);
        WaitForMap();
        ++daysLost;
        return Settle();
    }
    TakeWin();
    Settle();
    ++daysWon;
}

size_t WeekPlayer::Taken(EvtType type) const {
    size_t taken = 0;
    for (const BundleEventMeta& meta : *game->liveEvents.loaded)
        if (const EventState* state = Me().bundleEvents.GetOrNull(meta.id); state && meta.tpe == type) taken += state->rewardsTaken.size();
    return taken;
}
void WeekPlayer::CollectCharms() {
    while (Taken(EvtType::bracelet) < 7 && game->liveEvents.GetFirstActive(EvtType::bracelet, Me(), ServerTime::GetUtcNow())) {
        WinLevel();
        Settle();
    }
}
void WeekPlayer::CollectKeys() {
    while (Taken(EvtType::firstTry) < 3) {
        WinLevel();
        Settle();
        auto* keys = World::FindFirst<FirstTryEventBtn>();
        if (!keys || !keys->exclamationMark->IsActive()) continue;
        Tap(*keys->rootClickable);
        auto& chests = Wait<FirstTryPopup>();
        Frames(1.2f);
        Show(today + "-chests");
        for (Ref<FirstTryPopup> open = chests; open;) {
            Frames(0.2f);
            if (!TakePrize() && open && Open<FirstTryPopup>() && open->closeBtn->object->IsActiveInTree()) {
                Tap(*open->closeBtn);
                Frames(0.5f);
            }
        }
        Settle();
    }
}

void WeekPlayer::TurnTheWheel() {
    Tap(*World::FindFirst<WheelOfFortuneEventBtn>()->rootClickable);
    auto& wheel = Wait<WheelOfFortunePopup>();
    Show(today + "-wheel");
    while (wheel.Wheel() == WheelOfFortunePopup::WheelState::canSpin) {
        AllOrNothing("a spin", [&] { Tap(*wheel.spinBtn); });
        Frames(2);
        Show(today + "-wheel-turns");
        ++spins;
        const int fullRows = Me().wheelOfFortune.progress / WheelOfFortuneCtl::maxProgress;
        Wait("the end of the spin", [&] {
            TakePrize();
            return Open<WheelOfFortunePopup>() && wheel.Wheel() > WheelOfFortunePopup::WheelState::rewarding;
        });
        boxes += fullRows;
        if (wheel.Wheel() == WheelOfFortunePopup::WheelState::lockedWithTimer) PassTime(602);
    }
    Frames(0.6f);
    Show(today + "-wheel-locked");
    Tap(*wheel.closeBtn);
    WaitUntilGone<WheelOfFortunePopup>();
}

std::string Play(ScriptedPlayer& scripted) {
    WeekPlayer player(scripted);
    for (int day = 0; day < 7; ++day) {
        player.Morning(day);
        player.PlayLevelOfTheDay(day == 2);
        if (day < 2) player.CollectCharms();
        if (day == 3 || day == 4) player.CollectKeys();
        if (day == 6) player.TurnTheWheel();
    }
    return fmt::format("7 days, {} levels of the day won, {} lost, {} charms, {} chests, {} daily gifts, {} spins, {} box", player.daysWon,
                       player.daysLost, player.Taken(EvtType::bracelet), player.Taken(EvtType::firstTry), player.gifts, player.spins,
                       player.boxes);
}

// Takes one prize of each kind. They are won by commands, which is faster than playing.
void TakePrizes(ScriptedPlayer& scripted) {
    WeekPlayer player(scripted);
    auto win = [&](EvtType type, const std::function<void(Player&, EventState&)>& change) {
        const int id = player.game->liveEvents.GetFirstActive(type, player.Me(), ServerTime::GetUtcNow())->id;
        player.game->commands.ExecuteOrFail(AdmEventStateCommand{id, change});
    };
    player.Morning(0); // also takes the daily gift
    win(EvtType::levelOfTheDay, [](Player&, EventState& state) { state.levelOfTheDay.stepState = StepState::levelCompleted; });
    player.Begin();
    player.Wait<LevelOfTheDayPopup>();
    player.AllOrNothing("the prize of the day", [&] {
        player.Wait<SimpleRewardsScreen>();
        player.Settle();
    });

    win(EvtType::bracelet, [](Player&, EventState& state) { state.bracelet.score = 100; });
    player.AllOrNothing("a charm", [&] {
        player.Tap(*World::FindFirst<BraceletEventBtn>()->rootClickable);
        player.Wait<BraceletPopup>();
        player.Settle();
    });

    player.game->commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& all) { all.wheelOfFortune.progress = 4; }});
    player.Tap(*player.Wait<WheelOfFortuneEventBtn>().rootClickable);
    auto& wheel = player.Wait<WheelOfFortunePopup>();
    player.AllOrNothing("a spin", [&] {
        player.Tap(*wheel.spinBtn);
        player.Tap(*player.Wait<SimpleRewardsScreen>().okBtn);
        player.WaitUntilGone<SimpleRewardsScreen>();
    });
    player.AllOrNothing("a box", [&] {
        player.Tap(*player.Wait<BlueBoxRewardsScreen>().okBtn);
        player.WaitUntilGone<BlueBoxRewardsScreen>();
    });

    player.Morning(3);
    win(EvtType::firstTry, [](Player&, EventState& state) { state.firsttry.score = 4; });
    player.Begin();
    player.Tap(*player.Wait<FirstTryEventBtn>().rootClickable);
    player.Wait<FirstTryPopup>();
    player.AllOrNothing("a chest", [&] {
        player.Tap(*player.Wait<SimpleRewardsScreen>().okBtn);
        player.WaitUntilGone<SimpleRewardsScreen>();
    });
}

const Way week({.begins = {.level = 41, .coins = 50'000, .lives = 5},
                .ends = "7 days, 6 levels of the day won, 1 lost, 7 charms, 3 chests, 7 daily gifts, 5 spins, 1 box",
                .play = Play,
                .playForKills = TakePrizes,
                // Doesn't go on to the map, because the game would give the waiting prizes there.
                .comeBack = [](ScriptedPlayer& player) { player.Wait<AppStartScreen>(); }});

}
