#include <doctest/doctest.h>
#include "match3/board/HeadlessGame.h"
#include "match3/levelfiles/LevelText.h"

TEST_CASE("The last fireworks end, even if three colours could match forever") {
    std::string text = "moves 60\ncolours R G B\ngoal COLOR R 1\n\nboard\n";
    for (int row = 0; row < 9; ++row) text += "? ? ? ? ? ? ? ? ?\n";
    const auto level = std::make_shared<LevelStructure>(LevelText::Parse(text, "three colours").record);
    for (uint32_t seed = 1; seed <= 8; ++seed) {
        CAPTURE(seed);
        HeadlessGame game(level, seed);
        for (game.RunUntilStable(); !game.IsOver() && game.PlayHint(); game.RunUntilStable()) {}
        REQUIRE(game.Result() == Match3GameResult::PlayerWin);
        game.PlayToTheEnd();
        CHECK(game.core.EndLevelManager.IsFinished());
    }
}
