#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/Way.h"
#include "tutorial/TutorialModule.h"

using Options = TutorialOverlayOptions;
using Places = Options::AvatarPlace;

// A developer starts two lessons in the middle of a level. The first one shows its text at each place of the screen in turn, the second one
// waits for the win.
static std::string Play(ScriptedPlayer& player) {
    auto& lessons = dynamic_cast<TutorialModuleImp&>(player.game->app.Get<TutorialModule>());
    auto waitForStep = [&] {
        player.Wait("a step", [] {
            auto* overlay = World::FindFirst<TutorialOverlay>();
            return overlay && overlay->IsVisible();
        });
        player.Frames(0.6f);
    };
    player.ToMap();
    player.OpenNextLevel();
    player.WaitForLevel();
    player.Wait("the first move", BoardHand::IsMyTurn);

    auto tour = std::make_shared<TutorialLesson>(LessonId::none), praise = std::make_shared<TutorialLesson>(LessonId::none);
    for (Places place : EnumValues<Places>())
        tour->Step({.overlayOptions = Options{.message = LocalizedTextData("tutor.lvl1.steps1.text.message"),
                                              .place = place,
                                              .match3Options = {.points = {{1, 1}, {2, 1}}}}});
    lessons.StartLesson(tour);
    for (Places place : EnumValues<Places>()) {
        waitForStep();
        player.Show(EnumName(place));
        player.TapAt({960, 60});
    }
    player.WaitUntilGone<TutorialOverlay>();

    praise->Step({.triggerId = TutorialTriggerId::onWin,
                  .overlayOptions = Options{.message = LocalizedTextData("tutor.lvl1.steps0.text.message"), .place = Places::LowerLeft}});
    lessons.StartLesson(praise);
    player.PlayBoard();
    waitForStep();
    player.Frames(2);
    player.Show("praise");
    player.TapAt({960, 60});
    player.TakeWin();
    return std::string("9 places and a win");
}

static const Way lessonPlaces({.begins = {.level = 8}, .ends = "9 places and a win", .play = Play});
