#include "tests/helpers/ConsoleWalk.h"
#include "tests/helpers/Way.h"
#include "tutorial/TutorialOverlay.h"
#include "ui/nls/NLS.h"

// A developer starts a lesson from the console and does what it asks for.
static std::string Play(ScriptedPlayer& player) {
    DeveloperHand hand;
    ConsoleWalk walk(player, hand);
    player.ToMap();
    walk.Open("Tutorial");
    hand.Press("tutorialLesson_01_FirstLevel");
    player.WaitForLevel();
    auto waitForStep = [&](const char* text) {
        player.Wait(text, [&] {
            auto* overlay = World::FindFirst<TutorialOverlay>();
            return overlay && overlay->IsVisible() && overlay->picture->textMessage->Text() == NLS::GetText(text);
        });
        player.Frames(0.6f);
    };
    waitForStep("tutor.lvl1.steps0.text.message");
    player.Show("swap");
    player.Drag(Match3Utils::GridToScreen({5, 3}), Match3Utils::GridToScreen({4, 3}));
    player.Wait("the move", [] { return GameCore::Instance().TurnsManager.movesMade == 1; });
    waitForStep("tutor.lvl1.steps1.text.message");
    player.Show("read");
    player.TapAt({960, 60});
    player.WaitUntilGone<TutorialOverlay>();
    player.Wait("the next move", BoardHand::IsMyTurn);
    return std::string("2 steps, then the level goes on");
}

static const Way lesson({.begins = {.level = 8}, .ends = "2 steps, then the level goes on", .play = Play});
