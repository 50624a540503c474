#include "app/LevelUnderWay.h"
#include "engine/files/AtomicWrite.h"
#include "level/LevelQuestions.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "town/buildings/BuildingPopups.h"
#include "town/story/TutorialComix.h"
#include "ui/nls/TextId.h"
#include "ui/tooltips/FlexibleTooltip.h"

static void BeginLevel(ScriptedPlayer& hand) {
    hand.OpenNextLevel();
    hand.WaitForLevel();
    hand.Wait("the first move", [] { return BoardHand::IsMyTurn() && !World::FindFirst<TutorialMatch3>(); });
    hand.Play(BoardHand::ChooseMove(GameCore::Instance()).value());
    hand.Frames(3);
}

TEST_CASE("Escape continues where a tap anywhere continues, as on the win screen and in a comic") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.WaitForLevel();
    hand.PlayMoves();
    hand.Wait("the way on", [] {
        auto* win = World::FindFirst<WinScreen>();
        return win && win->tapToContinueTxt->object->IsActive();
    });
    hand.Press("Escape");
    hand.WaitUntilGone<WinScreen>();
    Ref<TutorialComix> words = &hand.Wait<TutorialComix>();
    hand.Frames(2);
    hand.Press("Escape");
    hand.Frames(1);
    CHECK_FALSE(words);
}

TEST_CASE("Escape closes the topmost popup, but never gives up a level") {
    FreshGame fresh;
    fresh.ToMap(3);
    ScriptedPlayer hand(*fresh.game);
    hand.Rest();
    hand.Tap(*World::FindFirst<TownMain>()->playBtn);
    hand.Frames(1);
    REQUIRE(World::FindFirst<CommonPopup>());
    hand.Press("Escape");
    hand.Frames(0.5f);
    CHECK_FALSE(World::FindFirst<CommonPopup>());
    hand.Press("Escape"); // nothing is open, so nothing happens
    hand.Frames(0.5f);
    CHECK_FALSE(World::FindFirst<CommonPopup>());

    BeginLevel(hand);
    GameCore& core = GameCore::Instance();
    hand.Press("Escape");
    hand.Frames(0.5f);
    CHECK_FALSE(UiManager::GetUI<ExitLevel>());
    Settings& settings = *UiManager::GetUI<Match3MainUI>()->settingsPanel;
    hand.Tap(*settings.toggle);
    hand.Frames(0.5f);
    hand.Tap(*settings.exit);
    hand.Frames(0.6f);
    REQUIRE(UiManager::GetUI<ExitLevel>());
    for (int i = 0; i < 2; ++i) { // closes the question, then the settings
        hand.Press("Escape");
        hand.Frames(0.6f);
    }
    CHECK_FALSE(UiManager::GetUI<ExitLevel>());
    CHECK_FALSE(settings.panelOpen->object->IsActive());
    core.OnPreDefeat(DefeatReason::NO_TURNS);
    hand.Wait<PreDefeatPopup>();
    for (int i = 0; i < 2; ++i) {
        hand.Press("Escape");
        hand.Frames(0.6f);
    }
    CHECK(World::FindFirst<PreDefeatPopup>());
    CHECK(core.GameStatistics.gameResultState == Match3GameResult::GameOn);
}

TEST_CASE("A player who closes the game during the last fireworks has won the level") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.WaitForLevel();
    hand.PlayMoves();
    REQUIRE(fresh.game->playerProxy.Get().CampaignProgress() == 0);
    LevelUnderWay::SaveWinIfReached();
    fresh.StartAgain();
    fresh.Run(1);
    CHECK(fresh.game->playerProxy.Get().CampaignProgress() == 1);
    CHECK(fresh.game->playerProxy.Get().items.GetCoins() > 50);
}

TEST_CASE("Closing the game during a level costs a life, and the next start says so, once") {
    FreshGame fresh;
    fresh.ToMap(7);
    ScriptedPlayer hand(*fresh.game);
    hand.Rest();
    fresh.game->commands.ExecuteOrFail(AdmSetLivesCommand{.clearUnlimited = true});
    BeginLevel(hand);
    for (bool isNews : {true, false}) {
        fresh.StartAgain();
        ScriptedPlayer again(*fresh.game);
        again.ToMap();
        again.Rest();
        again.Frames(1);
        auto* bubble = World::FindFirst<SimpleFlexibleTextTooltip>();
        CHECK((bubble != nullptr) == isNews);
        CHECK(fresh.game->context.Lives().GetCurrentLives() == 4);
    }
}

TEST_CASE("Closing the game before the first move costs no life, and never gives one") {
    struct {
        int lives, minutesLater, livesThen;
    } cases[] = {{3, 0, 3}, {5, 31, 5}, {7, 0, 7}};
    for (const auto& [lives, minutesLater, livesThen] : cases) {
        CAPTURE(lives);
        FreshGame fresh;
        fresh.ToMap(7);
        ScriptedPlayer hand(*fresh.game);
        hand.Rest();
        fresh.game->commands.ExecuteOrFail(AdmSetLivesCommand{.clearUnlimited = true});
        fresh.game->commands.ExecuteOrFail(AdmSetLivesCommand{.addLives = lives - 5});
        hand.OpenNextLevel();
        hand.WaitForLevel();
        const std::string preferences = Files::DataFolder() + "/preferences.json";
        const std::string duringLevel = Files::Read(preferences).value();
        Device::SetUtcTicks(Device::UtcTicks() + minutesLater * 60 * Device::ticksPerSecond);
        for (int start = 1; start <= 2; ++start) {
            fresh.StartAgain();
            fresh.Run(1);
            CHECK(fresh.game->context.Lives().GetCurrentLives() == livesThen);
            CHECK_FALSE(fresh.game->app.Get<SessionHints>().lifeWasLost);
            AtomicWrite(preferences, duringLevel); // as if the game had been killed before it could forget the level
        }
    }
}

TEST_CASE("Mila greets a new player once, and points at the station until its level is won") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.WinFirstLevels(1);
    hand.OpenNextLevel();
    hand.WaitForLevel();
    fresh.StartAgain();
    ScriptedPlayer again(*fresh.game);
    again.Start();
    auto& comix = again.Wait<TutorialComix>();
    CHECK(comix.comixPane->object->GetInChildren<Label>()->Text() == TextId::tutor_highlight_house_1.GetText());
    again.OpenNextLevel();
    CHECK(World::FindFirst<BuildingAvailablePopup>());
}
