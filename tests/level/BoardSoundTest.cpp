#include "level/view/BoardSoundPlayer.h"
#include "tests/level/ScreensWorld.h"
#include "ui/sound/Sounds.h"

TEST_CASE("Every sound that the board plays exists") {
    ScreensWorld world;
    BoardSoundPlayer board;
    for (BoardSound sound : EnumValues<BoardSound>()) board.Play(sound); // a missing sound would be logged as an error
    Sounds::StopSound();
}
