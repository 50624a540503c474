#include <filesystem>
#include <fstream>
#include <sstream>
#include "tests/match3/Board.h"

// content/replays/NAME.replay contains a level as in content/levels, a line "play", the moves, and the hash of the final board. Each
// replay guards the rule that it is named after. A hash may change only together with that rule.
TEST_CASE("All replays still end with the same board") {
    int count = 0;
    for (auto& entry : std::filesystem::directory_iterator(SOURCE_DIR "/content/replays")) {
        const std::string name = entry.path().filename().string();
        CAPTURE(name);
        std::ostringstream content;
        content << std::ifstream(entry.path()).rdbuf();
        const std::string text = content.str();
        const size_t play = text.find("\nplay\n"), hash = text.rfind("\nhash ");
        REQUIRE(play < hash);
        REQUIRE(hash != text.npos);
        HeadlessGame game(std::make_shared<LevelStructure>(LevelText::Parse(text.substr(0, play), name).record), 1);
        for (auto& move : HeadlessGame::ParseMoves(std::string_view(text).substr(play + 6, hash - play - 6), name)) {
            move.frame ? game.RunTo(*move.frame) : game.RunUntilStable();
            game.Play(move);
        }
        game.RunUntilStable();
        game.PlayToTheEnd();
        CHECK_MESSAGE(fmt::format("hash {:016x}\n", game.core.Hash()) == text.substr(hash + 1), BoardText::Of(game.core));
        ++count;
    }
    CHECK(count > 0);
}
