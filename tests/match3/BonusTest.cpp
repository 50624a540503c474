#include <cmath>
#include "match3/mechanics/Walls.h"
#include "tests/match3/Board.h"

TEST_CASE("Larger matches make bonuses") {
    struct {
        const char *what, *drawing, *move, *after;
    } cases[] = {
        {"four in a row", "R G R R\nB R B Y", "swap 1,1 1,0", ". LINE_V . .\nB G B Y"},
        {"four in a column", "R Y\nG R\nR B\nR Y", "swap 1,1 0,1", ". Y\n. G\n. B\nLINE_H Y"},
        {"five in a row", "R R G R R\nB Y R B Y", "swap 2,1 2,0", ". . LIGHTNING . .\nB Y G B Y"},
        {"a corner", "R Y B\nG R R\nR B Y\nR Y B", "swap 0,0 0,1", ". . .\n. Y B\nG B Y\nBOMB Y B"},
        {"six", "Y B R G\nR R G R\nB Y R B\nY B R Y", "swap 2,0 2,1", ". . . .\nY B . G\nB Y G B\nY B BIG_BOMB Y"},
        {"three under a fourth that is still falling", "R\n?\nR\nR\nR", "", ".\n.\n.\n.\nLINE_H"},
        {"two rows of three: a square and its neighbour", "R R R\nR R R", "", ". . .\nPLANE . R"},
        {"a square", "R R Y\nR B R\nY B G", "swap 2,1 1,1", ". . Y\n. PLANE B\nY B G"},
    };
    for (auto& [what, drawing, move, after] : cases) {
        CAPTURE(what);
        CHECK(Board(drawing).After(move) == after);
    }
}

TEST_CASE("Pieces that couldn't match at first do so later") {
    struct {
        const char *what, *drawing, *move, *after;
    } cases[] = {
        {"one was nudged when the others arrived", "R # #\nY R R", "pick 0,1\n@70 swap 2,1 3,1", ". # #\n. . ."},
        {"one was under a crate", "R R R+STONE1", "pick 2,0", ". . ."},
    };
    for (auto& [what, drawing, move, after] : cases) {
        CAPTURE(what);
        CHECK(Board(drawing).After(move) == after);
    }
}

static std::string Crates(int width, int height, std::vector<std::pair<Point, const char*>> pieces) {
    std::string text;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            auto there = std::ranges::find(pieces, Point(x, y), [](auto& piece) { return piece.first; });
            text += (x ? " " : y ? "\n" : "") + std::string(there == pieces.end() ? "STONE1" : there->second);
        }
    return text;
}

// Crates break at the first hit and never fall, so they show what a blast reaches from its centre at 4,4.
TEST_CASE("Each bonus, and each pair of them, reaches its own cells") {
    using Reach = bool (*)(int dx, int dy);
    struct {
        const char *bonus, *partner;
        Reach reach;
    } cases[] = {
        {"LINE_H", nullptr, [](int, int dy) { return dy == 0; }},
        {"LINE_V", nullptr, [](int dx, int) { return dx == 0; }},
        {"BOMB", nullptr, [](int dx, int dy) { return std::abs(dx) <= 1 && std::abs(dy) <= 1; }},
        {"BIG_BOMB", nullptr, [](int dx, int dy) { return dx * dx + dy * dy <= 6; }},
        {"LINE_H", "LINE_H", [](int dx, int dy) { return dx == 0 || dy == 0; }},
        {"LINE_V", "LINE_H", [](int dx, int dy) { return dx == 0 || dy == 0; }},
        {"BOMB", "LINE_H", [](int, int dy) { return std::abs(dy) <= 1; }},
        {"LINE_H", "BOMB", [](int, int dy) { return std::abs(dy) <= 1; }},
        {"LINE_V", "BOMB", [](int dx, int) { return std::abs(dx) <= 1; }},
        {"BIG_BOMB", "LINE_H", [](int, int dy) { return std::abs(dy) <= 2; }},
        {"LINE_V", "BIG_BOMB", [](int dx, int) { return std::abs(dx) <= 2; }},
        {"BOMB", "BOMB", [](int dx, int dy) { return dx * dx + dy * dy <= 6; }},
        {"BOMB", "BIG_BOMB", [](int dx, int dy) { return dx * dx + dy * dy <= 12; }},
        {"BIG_BOMB", "BIG_BOMB", [](int dx, int dy) { return dx * dx + dy * dy <= 17; }},
        {"LIGHTNING", "LIGHTNING", [](int, int) { return true; }},
    };
    for (auto& [bonus, partner, reach] : cases) {
        CAPTURE(bonus);
        CAPTURE(partner);
        std::vector<std::pair<Point, const char*>> pieces{{partner ? Point(3, 4) : Point(4, 4), bonus}};
        if (partner) pieces.push_back({{4, 4}, partner});
        Board board(Crates(9, 9, pieces));
        board.Play(partner ? "swap 3,4 4,4" : "double 4,4");
        std::string expected;
        for (int y = 0; y < 9; ++y)
            for (int x = 0; x < 9; ++x)
                expected += (x ? " " : y ? "\n" : "") + std::string(reach(x - 4, y - 4) || (partner && x == 3 && y == 4) ? "." : "STONE1");
        CHECK(board.Text() == expected);
        CHECK(board.MovesMade() == 1);
    }
}

TEST_CASE("Rockets fly to what the goal needs") {
    struct {
        const char *pair, *move;
        int hit;
    } cases[] = {{"PLANE B", "double 0,0", 1}, {"PLANE B", "swap 0,0 1,0", 1}, {"PLANE PLANE", "swap 0,0 1,0", 3}};
    for (auto& [pair, move, hit] : cases) {
        CAPTURE(pair);
        Board board("goal COGWHEEL\nboard\n" + std::string(pair) + " B COGWHEEL1 COGWHEEL1 COGWHEEL1 COGWHEEL1");
        board.Play(move);
        CHECK(board.Left() == 4 - hit);
    }
    // Nine of ten rockets (PLANE) fly to a piece that the goal needs, here an acorn (COGWHEEL). The tenth prefers the second-best
    // targets. On this board, half of those are acorns as well, so about 95 % of all rockets hit an acorn.
    int acorns = 0;
    for (uint32_t seed = 1; seed <= 400; ++seed) {
        Board board("goal COGWHEEL\nboard\nPLANE B GRANITE1 COGWHEEL1 # COGWHEEL1\n# # # GRANITE1 # #", seed);
        board.Play("double 0,0");
        acorns += 2 - board.Left();
    }
    CHECK(acorns > 0.92 * 400);
    CHECK(acorns < 0.98 * 400);

    // The rocket takes the bomb along, which explodes where the rocket lands.
    CHECK(Board("goal COGWHEEL\nboard\nBOMB PLANE STONE1 STONE1 STONE1 COGWHEEL2 STONE1 STONE1").After("swap 0,0 1,0") ==
          ". . . STONE1 . COGWHEEL1 . STONE1");
}

TEST_CASE("A rainbow hits all pieces of one colour") {
    {
        Board board("LIGHTNING R G\nR R+ICE2 B\nG COGWHEEL1 R");
        CHECK(board.After("swap 0,0 1,0") == ". . .\n. . G\nG R+ICE1 B");
        CHECK(board.Heard(BoardSound::clear));
    }
    // A rainbow (LIGHTNING) that is swapped with a bomb turns all pieces of one colour into bombs, which then explode.
    CHECK(Board(Crates(5, 5, {{{0, 0}, "LIGHTNING"}, {{1, 0}, "BOMB"}, {{3, 3}, "R"}})).After("swap 0,0 1,0") ==
          ". . STONE1 STONE1 STONE1\nSTONE1 STONE1 STONE1 STONE1 STONE1\nSTONE1 STONE1 . . .\nSTONE1 STONE1 . . .\nSTONE1 STONE1 . . .");
    // It chooses a colour that it can hit.
    CHECK(Board("LIGHTNING G # R+STONE1").After("double 0,0") == ". . # R+STONE1");
    // If no piece has a colour, the rainbow disappears and the game goes on.
    CHECK(Board(Crates(3, 1, {{{0, 0}, "LIGHTNING"}})).After("double 0,0") == ". STONE1 STONE1");
}

TEST_CASE("A swapped bonus goes off") {
    struct {
        const char *drawing, *move, *after;
        int moves;
    } cases[] = {
        {"LINE_H Y B", "swap 0,0 1,0", ". . .", 1},
        {"Y LINE_H B", "swap 0,0 1,0", ". . .", 1},
        {"LINE_V BLACK1 B", "swap 0,0 1,0", "BLACK1 . B", 1},
        {"LINE_H ? B", "swap 0,0 1,0", ". . .", 1},
        {"LIGHTNING COGWHEEL1 B", "swap 0,0 1,0", "LIGHTNING COGWHEEL1 B", 0}, // a rainbow needs a piece with a colour
        {"LIGHTNING ? B", "swap 0,0 1,0", "LIGHTNING . B", 0},
    };
    for (auto& [drawing, move, after, moves] : cases) {
        CAPTURE(drawing);
        Board board(drawing);
        board.Play(move);
        CHECK(board.Text() == after);
        CHECK(board.MovesMade() == moves);
    }
}

TEST_CASE("Explosions weaken walls, one level each") {
    // A broken wall no longer separates its cells.
    CHECK(Board("board\nCOGWHEEL3 BLACK3 LINE_H\n\nwalls 1\n|..").After("double 2,0\nhand 0,0 1,0") == "BLACK2 COGWHEEL2 .");
    Board board("board\nLINE_H STONE1 LINE_H\n\nwalls 2\n||.");
    board.Play("double 0,0");
    for (auto& wall : board.core.WallManager.All()) CHECK(wall.Level == 1); // a wall that was just hit ignores the second blast
}
