#include "tests/match3/Board.h"

// Each row: a piece, and what it becomes after a red match beside it, in a blast, and under the pick.
TEST_CASE("Every piece reacts to hits in its own way") {
    struct {
        const char *piece, *beside, *blast, *pick;
    } cases[] = {
        {"G", "G", ".", "."},
        {"FOXMOVE:G", "FOXMOVE:G", ".", "."},
        {"BIRDMOVE:G", "BIRDMOVE:G", ".", "."},
        {"ARROW:G", "ARROW:G", ".", "."},
        {"LOCKKEY:G", "LOCKKEY:G", ".", "."},
        {"COGWHEEL2", "COGWHEEL1", "COGWHEEL1", "COGWHEEL1"},
        {"BLACK1", "BLACK1", ".", "."},
        {"GROUND2", "GROUND1", "GROUND1", "GROUND1"},
        {"GROUND_WITH_GOLD1", ".", ".", "."},
        {"GRANITE2", "GRANITE2", "GRANITE1", "GRANITE1"},
        {"STONE1", ".", ".", "."},
        {"STONE3", "STONE2", "STONE2", "STONE2"},
        {"BOX_EMPTY2:R", "BOX_EMPTY1:R", "BOX_EMPTY1:R", "BOX_EMPTY1:R"},
        {"BOX_EMPTY1:G", "BOX_EMPTY1:G", ".", "."},
        {"G+BOX1:R", "G", "G", "G"},
        {"G+BOX1:Y", "G+BOX1:Y", "G", "G"},
        {"G+STONE1", "G", "G", "G"},
        {"G+GLASS2", "G+GLASS1", "G+GLASS1", "G+GLASS1"},
        {"G+GROUND_WITH_CHIP1", "G", "G", "G"},
        {"G+ICE2", "G+ICE2", "G+ICE1", "G+ICE1"},
        {"G+BLOCK2m", "G+BLOCK2m", "G+BLOCK1m", "G+BLOCK1m"},
        {"G+IVY", "G+IVY", "G", "G"},
        {"G+LOCK1", "G+LOCK1", "G+LOCK1", "G+LOCK1"},
        {"SPIDERWEB_SIMPLE_TYPE", ".", ".", "."},
        {"SPIDERWEB_METAL_2_TYPE", "SPIDERWEB_METAL_1_TYPE", "SPIDERWEB_METAL_1_TYPE", "SPIDERWEB_METAL_1_TYPE"},
        {"SPIDER", "SPIDER", "SPIDER", "SPIDER"},
        {"FLOWER2", "FLOWER1", "FLOWER1", "FLOWER1"},
        {"EXTRA_MOVES3", ".", ".", "."},
        {"HOURGLASS", "HOURGLASS", "HOURGLASS", "HOURGLASS"},
        {"FOX", "FOX", "FOX", "FOX"},
        {"FOXTARGET", "FOXTARGET", "FOXTARGET", "FOXTARGET"},
        {"BIRD", "BIRD", "BIRD", "BIRD"},
        {"JAR", "JAR:R", "JAR", "JAR"},
        {"JAR:R", ".", ".", "."},
        {"JAR:G", "JAR:G", ".", "."},
    };
    for (auto& [piece, beside, blast, pick] : cases) {
        CAPTURE(piece);
        CHECK(Board(std::string("R G R\n") + piece + " R B").After("swap 1,0 1,1") == std::string(". . .\n") + beside + " G B");
        CHECK(Board(std::string("BOMB ") + piece).After("double 0,0") == std::string(". ") + blast);
        CHECK(Board(piece).After("pick 0,0") == pick);
    }
}

TEST_CASE("A matched piece loses its cover first") {
    struct {
        const char *covered, *after;
    } cases[] = {{"R+ICE2", "R+ICE1"}, {"R+ICE1", "R"}, {"R+BLOCK1", "R"}, {"R+ICE1+BLOCK1", "R+ICE1"}, {"R+IVY", "R"}};
    for (auto& [covered, after] : cases)
        CHECK(Board(std::string(covered) + " G R\nB R B").After("swap 1,0 1,1") == std::string(after) + " . .\nB G B");
    // These covers prevent a match of the piece below.
    for (const char* covered : {"R+GLASS1", "R+BOX1:B", "R+STONE1", "R+LOCK1", "R+GROUND_WITH_CHIP1"})
        CHECK(Board(std::string(covered) + " G R\nB R B").After("swap 1,0 1,1") == std::string(covered) + " G R\nB R B");
}

TEST_CASE("A jar sounds different if the match beside it has the wrong colour") {
    for (auto [jar, sound] : {std::pair("JAR:R", BoardSound::breakJar), {"JAR:G", BoardSound::wrongHitJar}, {"JAR", BoardSound::hitJar}}) {
        Board board(std::string(jar) + " R G R\n# B R B");
        board.Play("swap 2,0 2,1");
        for (BoardSound other : {BoardSound::breakJar, BoardSound::wrongHitJar, BoardSound::hitJar})
            CHECK(board.Heard(other) == (other == sound));
    }
}

TEST_CASE("A level covers as many pieces as it says, whatever the cover is") {
    for (const char* cover : {"ICE", "GROUND_WITH_CHIP", "STONE", "FOXMOVE"})
        for (uint32_t seed = 1; seed <= 20; ++seed) {
            const std::string text = fmt::format("moves 9\ncolours R G B Y\ncover {} 2..4 levels 1:1\nboard\n{}", cover,
                                                 "? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n? ? ? ? ? ?");
            const Board::Errors errors;
            HeadlessGame game(std::make_shared<LevelStructure>(LevelText::Parse(text, "any").record), seed);
            const LayerRow* row = FindCover(cover) ? FindCover(cover) : FindPiece(cover);
            const int count = game.core.Grid.CountLayers(row->kind);
            CHECK(count >= 2);
            CHECK(count <= 4);
        }
}
