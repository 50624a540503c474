#include "match3/screens/BoardSoundPlayer.h"
#include "tests/match3-screens/ScreensWorld.h"
#include "ui/sound/Sounds.h"

TEST_CASE("Every sound that the board plays exists") {
    ScreensWorld world;
    BoardSoundPlayer board;
    for (BoardSound sound : EnumValues<BoardSound>()) board.Play(sound); // a missing sound would be logged as an error
    Sounds::StopSound();
}
