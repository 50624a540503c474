#include "tests/match3/Board.h"

// The number of frames from the player's move until the board accepts the next one.
static int FramesUntilOpen(Board& board, std::string_view move) {
    board.Begin(move);
    const int start = board.core.Frame();
    bool& isWaiting = board.core.OnGridStableManagers.IsWaitingForStable;
    while (!isWaiting) board.Step();
    while (isWaiting) board.Step();
    return board.core.Frame() - start;
}

TEST_CASE("Every move takes an exact number of frames") {
    struct {
        const char *what, *drawing, *move;
        int frames;
    } cases[] = {
        {"three", "R G R\nB R B", "swap 1,0 1,1", 6 + 14 + 2},
        {"four", "R G R R\nB R B Y", "swap 1,0 1,1", 6 + 14 + 2},
        {"a crate's level", "R G R\nSTONE2 R B", "swap 1,0 1,1", 6 + 23 + 2},
        {"a broken crate", "R G R\nSTONE1 R B", "swap 1,0 1,1", 6 + 40 + 2},
        {"a broken box", "R G R\nBOX_EMPTY1:R R B", "swap 1,0 1,1", 6 + 25 + 2},
        {"an ivy cover", "R+IVY G R\nB R B", "swap 1,0 1,1", 6 + 60 + 2},
        {"moves that are added", "R G R\nEXTRA_MOVES2 R B", "swap 1,0 1,1", 6 + 34 + 2},
        {"an arrow", "LINE_H Y B", "double 0,0", 68 + 2},
        {"a bomb", "BOMB Y B", "double 0,0", 20 + 2},
        {"a rainbow", "LIGHTNING Y", "double 0,0", 49 + 14 + 2},
        {"two rainbows", "LIGHTNING LIGHTNING", "swap 0,0 1,0", 6 + 100 + 2},
        {"a rocket over two cells", "PLANE Y GRANITE1\n", "double 0,0", 2 + 17 + 14 + 2},
        {"a fox that has eaten", "board\nFOX Y\n# #\nFOXMOVE:R BOMB\n\nfox\n>>\n..\n..", "double 1,2", 1 + 20 + 67 + 4},
        {"the hammer", "Y", "hammer 0,0", 34 + 20 + 2},
        {"the pick", "Y", "pick 0,0", 50 + 14 + 2},
        {"the hand", "Y B", "hand 0,0 1,0", 6 + 24 + 2},
        {"the hand, dragged", "Y B", "hand 0,0 1,0 drag", 34 + 24 + 2},
    };
    for (auto& [what, drawing, move, frames] : cases) {
        CAPTURE(what);
        Board board(drawing);
        CHECK(FramesUntilOpen(board, move) == frames);
    }
}

TEST_CASE("A swap without a match is undone") {
    Board board("R G\nB Y");
    board.Begin("swap 0,0 1,0");
    board.Step(5);
    CHECK(board.Text() == "G R\nB Y");
    board.Step(1);
    CHECK(board.Text() == "R G\nB Y");
    CHECK(board.Heard(BoardSound::swapWrong));
    CHECK_FALSE(board.core.ProcessManager.FieldIsStable());
    board.Step(6);
    CHECK(board.core.ProcessManager.FieldIsStable());
    CHECK(board.MovesMade() == 0);
}

TEST_CASE("A swap is a move if it makes a match, whatever else moves; otherwise it is undone") {
    struct {
        const char *what, *drawing, *before, *swap;
        int matches; // the number of frames in which the swap can begin and make a match
    } cases[] = {
        {"a piece could fall out of the row", "R R G\nY # R", "pick 0,1", "swap 2,1 2,0", 9},
        {"the third one of the column still falls", "R #\nY #\nG R\nR #", "pick 0,1", "swap 1,2 0,2", 25},
        {"it could roll off", "flags DiagonalFalling\nboard\n# R #\n# GRANITE1 #\n? G R\n# R #", "pick 1,1", "swap 2,2 1,2", 5},
        {"a rocket is about to hit it", "goal TILE\nboard\nR # PLANE\nG R #\nR # #\n\nturf\n2..\n...\n...", "double 2,0", "swap 1,1 0,1",
         0},
        {"the rocket removes only its ice", "goal ICE\ngoal COLOR P 9\nboard\nR+ICE1 # PLANE\nG R #\nR # #", "double 2,0", "swap 0,1 1,1",
         83},
        {"a rocket is about to hit a fourth one, and one could fall out of the row",
         "goal TILE\nboard\n# R # # #\nR G R R #\n# R G B PLANE\n\nturf\n.2...\n.....\n.....", "double 4,2", "swap 0,1 1,1", 14},
        {"a longer match replaces the square", "? R\n? R\n? Y\nR R\nG R\nR B", "pick 1,2", "swap 0,5 0,4", 14},
    };
    for (auto& [what, drawing, before, swap, matches] : cases) {
        CAPTURE(what);
        const std::vector<Point> cells = HeadlessGame::ParseMoves(swap, "swap").at(0).cells;
        int moves = 0;
        for (int frame = 5; frame < 90; ++frame) {
            CAPTURE(frame);
            Board board(drawing);
            std::vector<const Chip*> swapped;
            for (Point p : cells) swapped.push_back(board.core.Grid.GetCell(p).Chip);
            board.Play(std::string(before) + "\n@" + std::to_string(frame) + " " + swap);
            const bool isGone =
                std::ranges::any_of(swapped, [&](auto* chip) { return chip && board.core.Grid.GetCell(chip->Pos).Chip != chip; });
            CHECK((board.game.News().back() == "a move") == isGone);
            moves += isGone;
        }
        CHECK(moves == matches);
    }
    // If pieces fell before the match is handled, one of the row would escape in this frame.
    CHECK(Board("R R G\nY # R").After("pick 0,1\n@62 swap 2,1 2,0") == ". . .\n. # G");
    // A complete column doesn't wait for a fourth piece, which can be held for seconds: here, its lock opens.
    CHECK(Board("R+LOCK1 # # BOMB LOCKKEY:B\nR # # # #\nG R # # #\nR # # # #").After("double 3,0\n@40 swap 1,2 0,2") ==
          ". # # . .\n. # # # #\n. G # # #\nR # # # #");
}

// Lists the frames in which the board changes, counted from the first change.
static std::string Story(Board& board, int frames) {
    std::string story, last = board.Text();
    for (int i = 0, first = -1; i < frames; ++i) {
        board.Step();
        if (board.Text() == last) continue;
        if (first < 0) first = board.core.Frame();
        last = board.Text();
        std::string row = last;
        std::ranges::replace(row, '\n', '/');
        story += std::to_string(board.core.Frame() - first) + ": " + row + "\n";
    }
    return story;
}

TEST_CASE("Pieces fall") {
    SUBCASE("faster after the first row") {
        Board board("R\n?\n?\n?");
        CHECK(Story(board, 30) == "0: ./R/./.\n5: ././R/.\n7: ./././R\n");
    }
    SUBCASE("one after another") {
        Board board("G\nB\nR\n?");
        CHECK(Story(board, 30) == "0: G/B/./R\n1: G/./B/R\n2: ./G/B/R\n");
    }
    SUBCASE("over a hole in one step") {
        Board board("flags\nboard\nR\n#\n?");
        board.Step();
        CHECK(board.Text() == ".\n#\nR");
        const Chip& chip = *board.core.Grid.GetCell({0, 2}).Chip;
        board.Step(5);
        CHECK(chip.Is(ChipState::FALLING));
        board.Step();
        CHECK_FALSE(chip.Is(ChipState::FALLING));
    }
    SUBCASE("around corners, to the right and to the left in turn") {
        Board board("flags BlockingHoles DiagonalFalling\nboard\n# R # # G #\n? # ? ? # ?");
        board.Step();
        CHECK(board.Text() == "# . # # . #\nR # . . # G");
    }
    SUBCASE("not around a corner that will be filled from above") {
        CHECK(Board("flags BlockingHoles DiagonalFalling\nboard\nR G\n# ?").After("") == "R .\n# G");
    }
    SUBCASE("through teleports") { CHECK(Board("board\nR ?\n# #\n# ?\n\nteleports\na.\n##\n#A").After("") == ". .\n# #\n# R"); }
    SUBCASE("not through walls, and around one") {
        CHECK(Board("flags BlockingHoles DiagonalFalling\nboard\nR G\n? ?\n\nwalls\n__\n..").After("") == "R G\n. .");
        CHECK(Board("flags BlockingHoles DiagonalFalling\nboard\nR ?\n? ?\n\nwalls\n_.\n..").After("") == ". .\n. R");
    }
}
