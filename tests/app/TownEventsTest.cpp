#include "events/LevelOfTheDay.h"
#include "events/LevelOfTheDayStart.h"
#include "match3/board/GameCore.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardCounters.h"

static std::string ButtonNames() {
    std::string names;
    for (auto& pane : World::FindAll<EventButtonsPane>())
        for (TownBtn* button : pane->Buttons())
            if (auto* ofEvent = dynamic_cast<EventBtn*>(button); ofEvent && button->object->IsActiveInTree())
                names += ofEvent->Meta().name + " ";
    return names;
}

static const DateTime friday = DateTime::Of(2022, 9, 30, 12);

// A town with all events of a Friday, for a player who has won 40 levels. Everything that opened by itself is closed.
struct BusyFriday : FreshGame {
    BusyFriday() {
        Device::SetUtcTicks(friday.Ticks());
        ToMap(40);
        StartAgain();
        hand.emplace(*game);
        hand->ToMap();
        hand->Rest();
    }
    std::optional<ScriptedPlayer> hand;
};

TEST_CASE("The buttons of all running events are there in the town's first frame") {
    const struct {
        int levelsWon;
        std::string names;
    } cases[] = {{12, "allBonuses firstTry "}, {40, "levelOfTheDay allBonuses firstTry boatRace rainingHearts "}};
    for (auto& [levelsWon, names] : cases) {
        CAPTURE(levelsWon);
        FreshGame fresh;
        Device::SetUtcTicks(friday.Ticks());
        fresh.ToMap(levelsWon);
        fresh.StartAgain();
        ScriptedPlayer(*fresh.game).Start();
        for (int frame = 0; frame < 600 && !World::FindFirst<TownMain>(); ++frame) Engine::Frame(1 / 60.0f);
        CHECK(ButtonNames() == names);
        fresh.Run(6); // long enough for the events to be announced again
        CHECK(ButtonNames() == names);
    }
}

TEST_CASE("After a wrong date has been corrected, the town has the same events as before") {
    for (int days : {2, 8, 60, -3}) { // 2: the hour competition is over; 8: next week's events; 60: all over; -3: none begun
        CAPTURE(days);
        BusyFriday fresh;
        const std::string before = ButtonNames();
        for (int jump : {days, -days}) {
            Device::SetUtcTicks((ServerTime::GetUtcNow() + TimeSpan::FromDays(jump)).Ticks());
            fresh.hand->Frames(12);
        }
        fresh.hand->Rest();
        const std::string after = ButtonNames();
        CAPTURE(before);
        CAPTURE(after);
        // The order may differ, because buttons that disappeared and returned are below the others.
        CHECK(std::ranges::is_permutation(after, before));
    }
}

TEST_CASE("On a phone, each of the town's buttons is large enough for a finger, and its time is readable") {
    BusyFriday fresh;
    const struct {
        Vec2 screen;
        float dpi;
        Screen::Insets notch;
    } phones[] = {{{2532, 1170}, 480, {}}, // a phone without a notch and with one, then two smaller phones, and one held upright
                  {{2532, 1170}, 480, {.left = 141, .right = 141, .bottom = 63}},
                  {{1334, 750}, 320, {}},
                  {{1136, 640}, 320, {}},
                  {{1170, 2532}, 480, {}}};
    for (auto& [screen, dpi, notch] : phones) {
        CAPTURE(screen.x);
        CAPTURE(notch.left);
        Screen::SetDeviceSize(screen);
        Screen::SetDpi(dpi);
        Screen::SetInsets(notch);
        fresh.Run(1);
        const TownMain& town = *World::FindFirst<TownMain>();
        std::vector<const Transform*> buttons{town.object->Find("hud/settingsBtn")->transform,
                                              town.object->Find("hud/fullScreenBtn")->transform,
                                              town.object->Find("hud/roomDecorPane/roomDecorBtn")->transform};
        for (auto* button : town.object->GetAllInChildren<EventBtn>()) {
            buttons.push_back(button->transform);
            if (!button->text || !button->text->object->IsActiveInTree()) continue;
            for (const char* time : {"23h 59m", "23ч 59м", "Overtime", "Prórroga", "Endspurt"}) {
                CAPTURE(time);
                button->text->SetText(time);
                CHECK(button->text->ShownSize() * button->text->transform->ToWorld().a >= 1.8f * Screen::Millimetre());
            }
        }
        REQUIRE(buttons.size() == 8);
        for (size_t i = 0; i < buttons.size(); ++i)
            for (size_t k = 0; k < i; ++k) {
                const Vec2 way = Hand::PlaceOf(*buttons[i]) - Hand::PlaceOf(*buttons[k]);
                CAPTURE(buttons[i]->object->name);
                CAPTURE(buttons[k]->object->name);
                CHECK(std::max(std::abs(way.x), std::abs(way.y)) >= 0.98f * Screen::Fingertip());
            }
    }
}

TEST_CASE("On an upright phone, the counters that prizes fly to don't cover the town's buttons") {
    BusyFriday fresh;
    Screen::SetDeviceSize({1170, 2532});
    const auto& counters = Templates::Create<RewardCounters>();
    fresh.Run(0.1f);
    for (const char* name : {"hud/settingsBtn", "hud/fullScreenBtn"}) {
        const Rect button = World::FindFirst<TownMain>()->object->Find(name)->GetRectTransform().WorldRect();
        for (auto& row : counters.rows) CHECK(row->WorldRect().Intersection(button).IsEmpty());
    }
}

TEST_CASE("However quickly an event's button is tapped, the event opens once, and waiting popups cover nothing") {
    BusyFriday fresh;
    ScriptedPlayer& hand = *fresh.hand;
    auto* button = World::FindFirst<LevelOfTheDayEventBtn>();
    REQUIRE(button);
    const Vec2 place = Hand::PlaceOf(*button->transform);
    for (int taps = 0; taps < 4; ++taps) hand.TapAt(place);
    REQUIRE(World::FindAll<LevelOfTheDayPopup>(true).size() == 1);
    auto& first = hand.Wait<LevelOfTheDayPopup>();
    World::FindFirst<TownMain>()->taskManager.Enqueue(Templates::Create<LevelOfTheDayPopup>().Init(fresh.game->app, button->Meta()));
    hand.Tap(*first.closeBtn);
    hand.Tap(*hand.Wait<LevelOfTheDayPopup>().closeBtn);
}

static void PlayTheLevelOfTheDay(ScriptedPlayer& hand) {
    hand.Tap(*World::FindFirst<LevelOfTheDayEventBtn>()->rootClickable);
    for (auto* day : hand.Wait<LevelOfTheDayPopup>().object->GetAllInChildren<LevelOfTheDayStepBtn>())
        if (day->playBtn->object->IsActiveInTree()) hand.Tap(*day->playBtn);
    hand.Tap(*hand.Wait<LevelOfTheDayStartMatch3Popup>().mainBtn);
    hand.WaitForLevel();
}

TEST_CASE("A level of the day that runs out of possible moves uses up none of its three tries, and says so") {
    BusyFriday fresh;
    ScriptedPlayer& hand = *fresh.hand;
    const int event = World::FindFirst<LevelOfTheDayEventBtn>()->Meta().id;
    PlayTheLevelOfTheDay(hand);
    GameCore::Instance().OnPreDefeat(DefeatReason::NO_AVAILABLE_MOVES);
    auto& again = hand.Wait<LevelOfTheDayStartMatch3Popup>();
    CHECK(again.bannerDescrText->Text() == TextId::popup_retry_noMove.GetText());
    CHECK(fresh.game->playerProxy.Get().bundleEvents.Get(event).levelOfTheDay.failsCounter == 0);
    hand.Tap(*again.mainBtn);
    hand.WaitForLevel();
    CHECK_FALSE(GameCore::Instance().IsNoMovesDefeat());
}

TEST_CASE("A level of the day leads back to town even if its event has left the calendar in the meantime") {
    using Action = std::function<void(ScriptedPlayer&)>;
    const Action lose = [](ScriptedPlayer& hand) {
        GameCore::Instance().TurnsManager.turns = 1;
        REQUIRE(hand.PlayBoard(true) == ScriptedPlayer::End::outOfMoves);
        hand.GiveUp();
    };
    const Action tryAgain = [](ScriptedPlayer& hand) { hand.Tap(*hand.Wait<LevelOfTheDayStartMatch3Popup>().mainBtn); };
    const Action win = [](ScriptedPlayer& hand) {
        GameCore::Instance().GameFinishedPlayerWin();
        hand.Wait<WinScreen>();
        hand.TakeWin();
    };
    const Action waitAMonth = [](ScriptedPlayer& hand) {
        Device::SetUtcTicks((ServerTime::GetUtcNow() + TimeSpan::FromDays(30)).Ticks());
        hand.Frames(6);
    };
    const std::pair<std::string, std::vector<Action>> ends[] = {
        {"lost", {waitAMonth, lose}}, {"won", {waitAMonth, win}}, {"tried again", {lose, waitAMonth, tryAgain}}};
    for (auto& [end, actions] : ends) {
        CAPTURE(end);
        BusyFriday fresh;
        const int lives = fresh.game->boardPlayer.LivesLeft();
        PlayTheLevelOfTheDay(*fresh.hand);
        for (auto& action : actions) action(*fresh.hand);
        fresh.hand->WaitForMap();
        CHECK(fresh.game->boardPlayer.LivesLeft() == lives);
    }
}

TEST_CASE("Only the latest of several new events has a mark; once it was opened, the next one gets it") {
    BusyFriday fresh;
    ScriptedPlayer& hand = *fresh.hand;
    auto marked = [] {
        std::vector<EventBtn*> buttons;
        for (auto* button : World::FindAll<EventBtn>())
            if (button->exclamationMark && button->exclamationMark->IsActiveInTree()) buttons.push_back(button);
        return buttons;
    };
    std::vector<DateTime> begun;
    while (!marked().empty() && begun.size() < 10) {
        REQUIRE(marked().size() == 1);
        begun.push_back(marked()[0]->Meta().start);
        hand.Tap(*marked()[0]->rootClickable);
        hand.Frames(1.5f);
        hand.Rest();
        hand.Frames(1.1f);
    }
    CHECK(begun.size() == 4);
    CHECK(std::ranges::is_sorted(begun, std::greater()));
}
