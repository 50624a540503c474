#include "foundation/CollectionUtils.h"
#include "match3/moves/Match3CheatHelper.h"
#include "tests/match3/Board.h"

// The cheats of the developers' panel, used on a running board.

TEST_CASE("A cheat puts another piece or one more layer into a cell, and does nothing where there is no cell") {
    using Cheat = void (Match3CheatHelper::*)(Point);
    using Helper = Match3CheatHelper;
    struct {
        const char* before;
        Cheat cheat;
        const char* after;
    } const cases[] = {{"R", &Helper::CheatCreateNextColorNormalChip, "G"},
                       {"P", &Helper::CheatCreateNextColorNormalChip, "R"},
                       {"G+ICE1", &Helper::CheatCreateNextColorNormalChip, "R"},
                       {"B", &Helper::CheatCreatArrow, "ARROW:R"},
                       {"B", &Helper::CheatCreateBlackChip, "BLACK5"},
                       {"B", &Helper::CheatAddIceModelOnTop, "B+ICE1"},
                       {"B+ICE2", &Helper::CheatAddIceModelOnTop, "B+ICE2"},
                       {"BOMB", &Helper::CheatAddBlockModelOnTop, "BOMB+BLOCK2"},
                       {"#", &Helper::CheatCreateBonusBomb, "#"},
                       {"?", &Helper::CheatCreateBonusBomb, "."}};
    for (auto& [before, cheat, after] : cases) {
        Board board(before);
        (Match3CheatHelper(board.core).*cheat)({0, 0});
        CHECK(board.Text() == after);
        (Match3CheatHelper(board.core).*cheat)(Point::NaN());
    }
}

// A game in which a developer uses the cheat keys.
struct Keys : BoardPlayer, HeadlessGame {
    explicit Keys(uint32_t seed) : HeadlessGame(Level(), seed, {.player = this}) { RunUntilStable(); }
    void Press(char pressed) {
        key = pressed;
        core.Update();
        key = 0;
        RunTo(core.Frame() + 1);
        RunUntilStable(); // throws if the board never comes to rest
    }
    static std::shared_ptr<const LevelStructure> Level() {
        std::string board;
        for (int y = 0; y < 7; ++y) board += "? ? ? ? ? ? ?\n";
        return std::make_shared<LevelStructure>(LevelText::Parse("moves 9\ncolours R G B Y O\ngoal COLOR R 3\nboard\n" + board, "").record);
    }
    bool IsAdmin() const override { return isAdmin; }
    char DeveloperKey() const override { return key; }
    char key = 0;
    bool isAdmin = true;
};

TEST_CASE("The developers' keys do nothing for other players") {
    for (bool isAdmin : {false, true}) {
        Keys game(1);
        game.isAdmin = isAdmin;
        const std::string before = BoardText::Of(game.core);
        game.Press('z');
        CHECK((BoardText::Of(game.core) == before) == !isAdmin);
    }
}

TEST_CASE("Pieces that fall and match after a developer's key can win the level, and the next hint is a possible move") {
    const Board::Errors quiet;
    for (uint32_t seed = 1; seed <= 50; ++seed)
        for (char key : {'z', '+'}) {
            Keys game(seed);
            game.Press(key);
            if (game.IsOver()) continue;
            const auto moves = game.core.HintManager.GetAllPossibleMoves(false);
            REQUIRE(game.core.HintManager.Hint());
            CHECK(Contains(moves, *game.core.HintManager.Hint()));
        }
}

TEST_CASE("Cheats can add jam and ivy, and remove them again") {
    Board board("R G");
    const uint64_t before = board.core.BoardOnlyHash();
    for (auto cheat : {&Match3CheatHelper::CheatCreateTunerJam, &Match3CheatHelper::CheatCreateTunerIvy}) {
        (Match3CheatHelper(board.core).*cheat)({1, 0});
        CHECK(board.core.BoardOnlyHash() != before);
        (Match3CheatHelper(board.core).*cheat)({1, 0});
        CHECK(board.core.BoardOnlyHash() == before);
    }
}

TEST_CASE("A piece that goes round in a ring of teleports comes to rest") {
    Board board("board\nR\n?\n?\n\nteleports\nA\n.\na");
    board.game.RunUntilStable(); // throws if the board never comes to rest
    const std::string rests = board.Text();
    CHECK(std::ranges::count(rests, 'R') == 1);
    Match3CheatHelper cheats(board.core);
    for (int y = 0; y < 3; ++y) cheats.CheatCreateBonusBomb({0, y});
    board.game.RunUntilStable();
}
