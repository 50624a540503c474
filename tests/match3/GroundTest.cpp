#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "tests/match3/Board.h"

static std::string Marks(const Board& board, auto&& sign) {
    std::string text;
    for (int y = 0; y < board.Height(); ++y) {
        for (int x = 0; x < board.Width(); ++x) text += sign(Point(x, y));
        text += '\n';
    }
    return text;
}
static std::string Jam(const Board& board) {
    return Marks(board, [&](Point p) { return board.core.JamManager.JamExists(p) ? 'x' : '.'; });
}
static std::string Turf(const Board& board) {
    return Marks(board, [&](Point p) { return static_cast<char>('0' + board.core.TileManager.GetTileLevel(p)); });
}
static std::string Ivy(const Board& board) {
    return Marks(board, [&](Point p) { return board.core.IvyManager.TunerExists(p) ? 'x' : '.'; });
}

TEST_CASE("Jam spreads over a match or a blast that includes it") {
    struct {
        const char *what, *board, *move, *jam;
    } cases[] = {
        {"a match on it", "R G R\nB R B\n\njam\nx..\n...", "swap 1,0 1,1", "xxx\n...\n"},
        {"a match beside it", "R G R\nB R B\n\njam\n...\nx..", "swap 1,0 1,1", "...\nx..\n"},
        {"a thick cover holds it back", "R+ICE2 G R\nB R B\n\njam\nx..\n...", "swap 1,0 1,1", "x..\n...\n"},
        {"a blast from it", "LINE_H G Y\nB G B\n\njam\nx..\n...", "double 0,0", "xxx\n...\n"},
        {"not under turf", "LINE_H G Y\nB G B\n\njam\nx..\n...\n\nturf\n..1\n...", "double 0,0", "xx.\n...\n"},
        {"a bonus takes it along", "LINE_V G\nB Y\n\njam\nx.\n..", "swap 0,0 1,0", "xx\n.x\n"},
        {"but not into the cell that it leaves empty", "LINE_V ?\nB Y\n\njam\n.x\n..", "swap 0,0 1,0", ".x\n.x\n"},
    };
    for (auto& [what, drawing, move, jam] : cases) {
        CAPTURE(what);
        Board board("goal SPREAD_JAM\nboard\n" + std::string(drawing));
        const int before = board.Left();
        board.Play(move);
        CHECK(Jam(board) == jam);
        CHECK(before - board.Left() == std::ranges::count(std::string_view(jam), 'x') - 1);
    }
    // A cell with a piece that can't be destroyed, such as a spider, doesn't count for the goal.
    const int all = Board("goal SPREAD_JAM\nboard\nR Y B\n\njam\nx..").Left();
    CHECK(Board("goal SPREAD_JAM\nboard\nR SPIDER B\n\njam\nx..").Left() == all - 1);
}

TEST_CASE("Turf loses one level with each piece removed from it, and gold is collected with the last turf") {
    SUBCASE("a match") {
        Board board("goal TILE\ngoal GOLDBAR\nboard\nR G R\nB R B\n\nturf\n12.\n...\n\ngold\naa.\n...");
        CHECK(board.Left(0) == 3);
        board.Play("swap 1,0 1,1");
        CHECK(Turf(board) == "010\n000\n");
        CHECK(board.Left(0) == 1);
        CHECK(board.Left(1) == 1);
    }
    // When two bonuses are merged, the first one leaves its cell. The turf in this cell is removed only if the explosion hits it
    // immediately. Two bombs do that, but two arrows hit it too late.
    for (auto& [pair, turf] : {std::pair("BOMB BOMB", "000\n"), std::pair("LINE_H LINE_V", "100\n")}) {
        Board merged("goal GOLDBAR\nboard\n" + std::string(pair) + " Y\n\nturf\n111\n\ngold\n.aa");
        merged.Play("swap 0,0 1,0");
        CHECK(Turf(merged) == turf);
        CHECK(merged.Left() == 0);
    }
}

TEST_CASE("Ivy grows after each move that doesn't hit it") {
    struct {
        const char *what, *board, *move, *after, *patches;
    } cases[] = {
        {"a new patch and a cover", "Y B G\n\nivy\n1..", "", "Y+IVY B G", "xx.\n"},
        {"nothing to cover: two patches", "Y GRANITE1 B\n\nivy\n.1.", "", "Y GRANITE1 B", "xxx\n"},
        {"nowhere to spread: two covers", "Y # B\n\nivy\n1.1", "", "Y+IVY # B+IVY", "x.x\n"},
        {"a hit strips the cover", "Y BOMB G\n\nivy\n2..", "double 1,0", "Y . .", "x..\n"},
        {"and takes a bare patch", "Y BOMB # B\n\nivy\n1..1", "double 1,0", ". . # B", "...x\n"},
        {"so does a match, even if another piece of its colour still falls", "R # #\nY # #\nR R G\nR B R\n\nivy\n...\n...\n.1.\n...",
         "pick 0,1\n@64 swap 2,3 2,2", ". # #\n. # #\n. . .\n. . .", "...\n...\n...\n...\n"},
        {"two merged bonuses reach further", "BOMB LINE_H Y B O\nB Y G O Y\n# # # # #\nG # # # #\n\nivy\n.....\n....1\n.....\n1....",
         "swap 0,0 1,0", ". . . . .\n. . . . .\n# # # # #\nG # # # #", ".....\n.....\n.....\nx....\n"},
        {"so does a rainbow", "LIGHTNING R # R # G\n\nivy\n...1.1", "swap 0,0 1,0", ". . # . # G", ".....x\n"},
        {"even if a bomb has set it off on the ivy", "Y BOMB\nG LIGHTNING\n\nivy\n1.\n..", "swap 1,0 0,0", ". .\n. .", "..\n..\n"},
        {"two merged bonuses are never covered", "LIGHTNING BOMB # R\n\nivy\n11..", "swap 0,0 1,0", ". . # .", "xx..\n"},
        {"not even by the next move", "LIGHTNING BOMB # R # BOMB\n\nivy\n11....", "swap 0,0 1,0\n@6 double 5,0", ". . # . # .", "xx....\n"},
        {"a patch that grew in this move survives its first hit", "G R R B R\n\nivy\n1....", "swap 3,0 4,0", "G+IVY . . . B", "xx...\n"},
        {"what shields the piece shields the patch", "Y COGWHEEL3 BOMB\n\nivy\n.1.", "double 2,0", "Y COGWHEEL2 .", "xx.\n"},
    };
    for (auto& [what, drawing, move, after, patches] : cases) {
        CAPTURE(what);
        Board board("goal IVY\nboard\n" + std::string(drawing));
        *move ? board.Play(move) : board.Pass();
        CHECK(board.Text() == after);
        CHECK(Ivy(board) == patches);
        CHECK(board.Left() == std::ranges::count(std::string_view(patches), 'x'));
        CHECK(board.core.LevelTasksProgress.Tasks[0].VisualAmount == board.Left());
    }
}

TEST_CASE("Webs spread once per move, unless the move has destroyed one") {
    struct {
        const char *what, *board;
        int moves;
        const char *move, *after;
    } cases[] = {
        {"a spider rests first", "SPIDER Y B", 1, "", "SPIDER Y B"},
        {"then it spins", "SPIDER Y B", 2, "", "SPIDER SPIDERWEB_SIMPLE_TYPE B"},
        {"webs spin too", "SPIDERWEB_SIMPLE_TYPE Y B", 2, "", "SPIDERWEB_SIMPLE_TYPE SPIDERWEB_SIMPLE_TYPE SPIDERWEB_SIMPLE_TYPE"},
        {"not over bonuses and ice", "LINE_H SPIDERWEB_SIMPLE_TYPE Y+ICE1", 1, "", "LINE_H SPIDERWEB_SIMPLE_TYPE Y+ICE1"},
        {"a metal one spreads and thickens", "SPIDERWEB_METAL_1_TYPE Y B", 1, "", "SPIDERWEB_METAL_2_TYPE SPIDERWEB_METAL_1_TYPE B"},
        {"a thick one spreads twice", "Y SPIDERWEB_METAL_2_TYPE B", 1, "",
         "SPIDERWEB_METAL_1_TYPE SPIDERWEB_METAL_2_TYPE SPIDERWEB_METAL_1_TYPE"},
        {"two hasty moves are two steps", "SPIDERWEB_SIMPLE_TYPE Y B O", 0, "double 15,3\n@12 double 12,3",
         "SPIDERWEB_SIMPLE_TYPE SPIDERWEB_SIMPLE_TYPE SPIDERWEB_SIMPLE_TYPE O"},
        {"torn", "SPIDERWEB_SIMPLE_TYPE BOMB # SPIDERWEB_SIMPLE_TYPE Y", 0, "double 1,0", ". . # SPIDERWEB_SIMPLE_TYPE Y"},
        {"torn, but of the other kind", "SPIDERWEB_SIMPLE_TYPE BOMB # SPIDERWEB_METAL_2_TYPE Y", 0, "double 1,0",
         ". . # SPIDERWEB_METAL_2_TYPE SPIDERWEB_METAL_1_TYPE"},
    };
    for (auto& [what, drawing, moves, move, after] : cases) {
        CAPTURE(what);
        Board board("goal SPIDERWEB\ngoal COLOR P 9\nboard\n" + std::string(drawing));
        for (int i = 0; i < moves; ++i) board.Pass();
        if (*move) board.Play(move);
        CHECK(board.Text() == after);
        CHECK(board.Left() == board.core.Grid.CountLayers(LayerKind::SIMPLE_WEB) + board.core.Grid.CountLayers(LayerKind::METAL_WEB));
    }
    // A sack also counts for its goal if a web replaces it before it has been opened.
    Board sack("goal SURPRIZE\ngoal COLOR P 9\nboard\nSPIDERWEB_SIMPLE_TYPE SURPRIZE:Y");
    sack.Pass();
    CHECK(sack.Left() == 0);
}
