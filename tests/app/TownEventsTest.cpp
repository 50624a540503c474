#include "events/LevelOfTheDay.h"
#include "tests/ScriptedPlayer.h"
#include "tests/app/FreshGame.h"

static std::string Tokens() {
    std::string names;
    for (auto& pane : World::FindAll<EventButtonsPane>())
        for (TownBtn* button : pane->Buttons())
            if (auto* ofEvent = dynamic_cast<EventBtn*>(button); ofEvent && button->object->IsActiveInTree()) names += ofEvent->Meta().name + " ";
    return names;
}

TEST_CASE("The buttons of all running events stand there in the town's first frame") {
    const struct { int levelsWon; std::string tokens; } cases[] = {{12, "allBonuses firstTry "}, {40, "levelOfTheDay allBonuses firstTry boatRace rainingHearts "}};
    for (auto& [levelsWon, tokens] : cases) {
        CAPTURE(levelsWon);
        FreshGame fresh;
        Device::SetUtcTicks(DateTime::Of(2022, 9, 30, 12).Ticks());        // a Friday
        fresh.ToMap(levelsWon);
        fresh.StartAgain();
        ScriptedPlayer(*fresh.game).Start();
        for (int frame = 0; frame < 600 && !World::FindFirst<TownMain>(); ++frame) Engine::Frame(1 / 60.0f);
        CHECK(Tokens() == tokens);
        fresh.Run(6);                                   // they are announced again
        CHECK(Tokens() == tokens);
    }
}

TEST_CASE("However quickly an event's button is tapped, it opens once; what waits for its turn covers nothing") {
    FreshGame fresh;
    Device::SetUtcTicks(DateTime::Of(2022, 9, 30, 12).Ticks());
    fresh.ToMap(40);
    fresh.StartAgain();
    ScriptedPlayer hand(*fresh.game);
    hand.ToMap();
    hand.Rest();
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
