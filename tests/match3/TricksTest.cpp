#include "tests/match3/Board.h"

TEST_CASE("Tricks cost an item, never a move") {
    struct {
        const char *what, *drawing, *move, *after;
        bool used;
    } cases[] = {
        {"the hammer breaks a small disc", "Y B G\nB Y B\nG B Y", "hammer 1,1", ". . .\nY . G\nG . Y", true},
        {"the pick hits one cell", "Y B G", "pick 1,0", "Y . G", true},
        {"the hand swaps without a match", "Y B G", "hand 0,0 1,0", "B Y G", true},
        {"dragged", "Y B G", "hand 2,0 1,0 drag", "Y G B", true},
        {"no bonus goes off by it", "LINE_H B G", "hand 0,0 1,0", "B LINE_H G", true},
        {"not where nothing can be hit", "FOX B G", "pick 0,0", "FOX B G", false},
        {"not on a hole", "Y # G", "hammer 1,0", "Y # G", false},
        {"not through a wall", "board\nY B G\n\nwalls\n|..", "hand 0,0 1,0", "Y B G", false},
        {"not with a cell further on", "Y B G", "hand 0,0 2,0", "Y B G", false},
        {"a piece over an empty cell falls", "Y R\nBIRD B\n? G", "hand 0,1 1,1", ". R\nY BIRD\nB G", true},
    };
    for (auto& [what, drawing, move, after, used] : cases) {
        CAPTURE(what);
        Board board(drawing);
        board.Play(move);
        CHECK((board.game.News().back() == "used") == used);
        CHECK(board.Text() == after);
        CHECK(board.MovesMade() == 0);
        board.Pass(); // makes an ordinary move, which counts
        CHECK(board.MovesMade() == 1);
    }
}

TEST_CASE("A trick that can't be paid for does nothing") {
    struct : BoardCommands {
        bool SpendTrick(TrickId) override { return false; }
    } noneLeft;
    CHECK(Board("Y B G", 1, {.commands = &noneLeft}).After("pick 0,0") == "Y B G");
}

TEST_CASE("A player who wins with tricks alone has all moves left") {
    Board board("goal COLOR Y 1\nboard\nY B G");
    board.Play("pick 0,0");
    CHECK(board.game.Result() == Match3GameResult::PlayerWin);
    CHECK(board.core.GameStatistics.turnsLeft == 20); // all 20 moves; the player gets a coupon for each
}

TEST_CASE("A hint is replaced if a booster lands on it") {
    Board board("board\nR R G R\nB B R B\n\nboosters\n----\n--+-");
    board.Pass();
    REQUIRE(board.core.HintManager.Hint() == Move{{2, 0}, {2, 1}});
    board.Play("booster BOMB");
    CHECK(board.At(2, 1) == "BOMB");
    CHECK(std::ranges::count(board.core.HintManager.GetAllPossibleMoves(false), *board.core.HintManager.Hint()) == 1);
}

TEST_CASE("A hint stays until the player changes the board: choosing no trick after all, or opening the settings, doesn't") {
    Board board("R R G R\nB B R B");
    board.Pass();
    TrickManager& tricks = board.core.TrickManager;
    tricks.OnTrickClicked(TrickId::pick);
    REQUIRE(tricks.IsInTrickMode());
    tricks.CancelUseTrickMode(); // the settings call it, too
    CHECK(board.core.HintManager.Hint());
    tricks.UseSimpleTrick(TrickId::pick, {0, 0});
    CHECK_FALSE(board.core.HintManager.Hint());
}

TEST_CASE("Boosters go to the cells that the designer prefers") {
    struct {
        const char *booster, *bonus;
    } cases[] = {{"LINE", "LINE_H"}, {"BOMB", "BOMB"}, {"LIGHTNING", "LIGHTNING"}, {"ROCKET", "PLANE"}};
    for (auto& [booster, bonus] : cases)
        for (uint32_t seed : {1u, 2u, 3u}) {
            Board board("board\nY B G R\n\nboosters\n--+-", seed);
            board.game.RunUntilStable();
            const uint32_t before = board.Draws();
            board.Play(std::string("booster ") + booster);
            CHECK(board.Text() == std::string("Y B ") + bonus + " R");
            CHECK(board.Draws() - before == 3);
            CHECK(board.MovesMade() == 0);
        }
}
