#include "match3/mechanics/FoxRoad.h"
#include "tests/match3/Board.h"

TEST_CASE("A goal counts its pieces when they are removed, and rockets fly to them") {
    // clang-format off
    struct { const char *goal, *piece; int amount; } cases[] = {
        {"ICE", "Y+ICE1", 2}, {"COLOR Y 5", "Y", 5}, {"BONUS LINE_V 3", "LINE_V", 3},
        {"GROUND_WITH_GOLD", "GROUND_WITH_GOLD1", 2},
        {"COGWHEEL", "COGWHEEL1", 2}, {"FLOWER", "FLOWER1", 2}, {"COLORED_BOX", "BOX_EMPTY1:R", 2},
        {"COLORED_BOX", "Y+BOX1:R", 2}, {"JAR", "JAR:R", 2},
        {"GROUND", "GROUND1", 2}, {"GROUND", "Y+GROUND_WITH_CHIP1", 2}, {"GRANITE", "GRANITE1", 2}, {"AMBER", "Y+GLASS1", 2},
        {"PEBBLES", "BLACK1", 2},
        {"CHAIN", "Y+BLOCK1", 2}, {"SIMPLE_BOX", "STONE1", 2}, {"SIMPLE_BOX", "Y+STONE1", 2}, {"SPIDERWEB", "SPIDERWEB_SIMPLE_TYPE", 2}};
    // clang-format on
    for (auto& [goal, piece, amount] : cases)
        for (const char* bonus : {"BOMB ", "PLANE # G O G O # "}) {
            CAPTURE(goal);
            CAPTURE(piece);
            Board board(std::string("goal ") + goal + "\nboard\n" + bonus + piece + " # " + piece);
            CHECK(board.Left() == amount);
            CHECK(LevelTasksProgress::GoalsOf(board.core.LevelStructure)[0].InitialAmount == amount);
            board.Play("double 0,0");
            CHECK(board.Left() == amount - 1);
        }
    Board anyBonus("goal BONUS_ANY 9\nboard\nBOMB STONE1");
    anyBonus.Play("double 0,0");
    CHECK(anyBonus.Left() == 8);
}

TEST_CASE("A goal is counted immediately, but its number changes only when the piece has landed") {
    Board board("goal COLOR Y 3\nboard\nLINE_H Y");
    board.Begin("double 0,0");
    board.Step(2); // LINE_H hits the next cell after 0.06 s: 2 frames of 0.03 s
    const LevelGoal& goal = board.core.LevelTasksProgress.Tasks[0];
    CHECK(goal.CurrentAmount == 2);
    board.Step(20); // the piece flies to the goal in 0.63 s: 21 frames of 0.03 s
    CHECK(goal.VisualAmount == 3);
    board.Step();
    CHECK(goal.VisualAmount == 2);
}

TEST_CASE("The last move decides whether a level is won or lost") {
    struct {
        const char *what, *drawing, *move;
        Match3GameResult result;
    } cases[] = {
        {"won with it", "moves 1\ngoal COLOR Y 1\nboard\nBOMB Y", "double 0,0", Match3GameResult::PlayerWin},
        {"out of moves", "moves 1\ngoal COLOR Y 2\nboard\nBOMB Y", "double 0,0", Match3GameResult::PlayerLose},
        {"moves left", "moves 2\ngoal COLOR Y 2\nboard\nBOMB Y", "double 0,0", Match3GameResult::GameOn},
        {"saved by a piece", "moves 1\ngoal COLOR Y 2\nboard\nBOMB EXTRA_MOVES", "double 0,0", Match3GameResult::GameOn},
        {"a refused swap", "moves 1\ngoal COLOR Y 2\nboard\nR Y", "swap 0,0 1,0", Match3GameResult::GameOn},
    };
    for (auto& [what, drawing, move, result] : cases) {
        CAPTURE(what);
        Board board(drawing);
        board.Play(move);
        CHECK(board.game.Result() == result);
    }
}

TEST_CASE("The fox goes one step for each paw") {
    SUBCASE("to its target") {
        Board board(
            "moves 2\ngoal FOX\nboard\nFOX Y B FOXTARGET # #\n# # # # # #\nFOXMOVE:R BOMB FOXMOVE:G # BOMB FOXMOVE:B\n\nfox\n>>>>..\n......\n......");
        board.Play("double 1,2");
        CHECK(board.Text() == StartingWith("Y B FOX FOXTARGET"));
        CHECK(board.Left() == 1);
        board.Play("double 4,2");
        CHECK(board.Text() == StartingWith("Y B . ."));
        CHECK(board.game.Result() == Match3GameResult::PlayerWin);
    }
    SUBCASE("paws are no longer collected once the fox has reached its target, even in a level without a fox goal") {
        Board board("board\nFOX FOXTARGET # # # #\n# # # # # #\nFOXMOVE:R BOMB # # BOMB FOXMOVE:B\n\nfox\n>>....\n......\n......");
        board.Play("double 1,2");
        CHECK(board.Heard(BoardSound::getPaw));
        CHECK(board.Text() == StartingWith(". ."));
        board.Play("double 4,2");
        CHECK_FALSE(board.Heard(BoardSound::getPaw));
    }
    SUBCASE("a crate or a wall in its way uses up the paws") {
        for (const char* road :
             {"FOX STONE1\n# #\nFOXMOVE:R BOMB\n\nfox\n>>\n..\n..", "FOX Y\n# #\nFOXMOVE:R BOMB\n\nfox\n>>\n..\n..\n\nwalls\n|.\n..\n.."}) {
            Board board("board\n" + std::string(road));
            board.Play("double 1,2");
            CHECK(board.At(0, 0) == "FOX");
            CHECK_FALSE(board.core.OnGridStableManagers.FoxRoadManager.CheckNeedAnyGrow());
        }
    }
    SUBCASE("a road in a circle ends where it began") {
        Board board("board\nFOX Y\nB Y\n\nfox\n>v\n^<");
        CHECK(board.core.OnGridStableManagers.FoxRoadManager.Roads().size() == 4);
    }
}

TEST_CASE("A bird climbs one cell for each feather, and then the next one appears") {
    SUBCASE("by feathers") {
        Board board("goal BIRD 2\nboard\nY # BIRDMOVE:R BOMB BIRDMOVE:G\nB # # # #\nBIRD # # # #\n\nbirds\n.....\n.....\nx....");
        board.Play("double 3,0");
        CHECK(board.At(0, 0) == ".");
        CHECK(board.At(0, 1) == "Y");
        CHECK(board.At(0, 2) == "BIRD");
        CHECK(board.Left() == 1);
    }
    SUBCASE("swapped to the top, it leaves as well") {
        Board board("goal BIRD 2\nboard\nR R Y\nB G R\nG Y BIRD\nY Y B");
        board.Play("hand 2,2 2,1\nhand 2,1 2,0");
        CHECK(board.Left() == 1);
    }
    SUBCASE("a goal's piece that falls where the next one appears counts") {
        Board board("goal BIRD 2\ngoal PEBBLES\nboard\nBLACK1 # R\nR R BIRD\n\nbirds\n...\nx..");
        CHECK(board.After("swap 2,0 2,1") == ". # .\nBIRD . .");
        CHECK(board.Left(1) == 0);
    }
    SUBCASE("at the top, any swap frees it, even one that is undone") {
        Board board("goal BIRD 1\nboard\nBIRD Y");
        board.Play("swap 0,0 1,0");
        CHECK(board.game.Result() == Match3GameResult::PlayerWin);
    }
}

TEST_CASE("A ladybug leaves the board at an exit") {
    Board board("goal HOURGLASS 2\nboard\nHOURGLASS Y HOURGLASS+ICE1 BOMB\n? R # #\n? B # #\n\nexits\n..x.\nx...\n....");
    CHECK(board.After("") == ". Y HOURGLASS+ICE1 BOMB\n. R # #\n. B # #");
    CHECK(board.Left() == 1); // the second ladybug (HOURGLASS) can't leave yet: it is under ice
    board.Play("double 3,0");
    CHECK(board.game.Result() == Match3GameResult::PlayerWin);
}

TEST_CASE("A ladybug that has never moved also leaves at an exit: from the start, or as soon as its crate or sack is open") {
    for (const char* piece : {"HOURGLASS", "HOURGLASS+STONE1", "SURPRIZE:R"}) {
        CAPTURE(piece);
        Board board("goal HOURGLASS 1\nsack HOURGLASS 1\nboard\n" + std::string(piece) + " BOMB\n\nexits\nx.");
        board.Play(piece == std::string("HOURGLASS") ? "" : "double 1,0");
        CHECK(board.game.Result() == Match3GameResult::PlayerWin);
    }
}

TEST_CASE("A key opens the rightmost lock") {
    struct {
        const char *drawing, *after;
    } cases[] = {
        {"LOCKKEY:R BOMB # Y+LOCK1 B+LOCK1", ". . # Y+LOCK1 B"}, {"LOCKKEY:R BOMB # Y+LOCK2", ". . # Y+LOCK1"},
        {"LOCKKEY:R BOMB LOCKKEY:G Y+LOCK2", ". . . Y"},         {"LOCKKEY:R BOMB LOCKKEY:G # Y+LOCK1 B+LOCK1", ". . . # Y B"},
        {"LOCKKEY:R BOMB # Y+LOCK1+GLASS2", ". . # Y+GLASS2"},
    };
    for (auto& [drawing, after] : cases) {
        CAPTURE(drawing);
        CHECK(Board(drawing).After("double 1,0") == after);
    }
}

TEST_CASE("A sack opens with the content that was drawn at random for it") {
    // `draws` counts the random numbers used: one for the kind of content, one for its level, one for each random colour (X).
    struct {
        const char *sack, *content;
        uint32_t draws;
    } cases[] = {{"PLANE 1", "PLANE", 1},
                 {"RED 1", "R", 1},
                 {"COGWHEEL 1 levels 2:1", "COGWHEEL2", 2},
                 {"ICE 1 levels 1:1", "X+ICE1", 3},
                 {"BOX 1 levels 1:1", "X+BOX1:X", 4},
                 {"BOX_EMPTY 1 levels 1:1", "BOX_EMPTY1:X", 3},
                 {"STONE 1 levels 1:1", "STONE1", 2},
                 {"STONE_WITH_CHIP 1 levels 1:1", "X+STONE1", 3},
                 {"FOXMOVE 1", "FOXMOVE:X", 2},
                 {"HOURGLASS 1", "HOURGLASS", 1},
                 {"JAR 1", "JAR", 1},
                 {"LOCKKEY 1", ".", 1},
                 {"SPIDERWEB_METAL_2_TYPE 1", "SPIDERWEB_METAL_2_TYPE", 1}};
    for (auto& [sack, content, draws] : cases) {
        CAPTURE(sack);
        Board board(std::string("sack ") + sack + "\nboard\nBOMB SURPRIZE:G");
        board.game.RunUntilStable();
        const uint32_t before = board.Draws();
        board.Play("double 0,0");
        CHECK(board.Draws() - before == draws);
        std::string there = board.At(1, 0);
        for (size_t i = 0; i < there.size(); ++i)
            if (content[i] == 'X' && LevelText::colorLetters.find(there[i]) != std::string_view::npos) there[i] = 'X';
        CHECK(there == content);
    }
    CHECK(Board("BOMB SURPRIZE:G").After("double 0,0") == ". ."); // sacks are empty in a level without a line "sack"
    // If the match creates a bonus in the sack's cell, the sack's content is lost.
    CHECK(Board("sack COGWHEEL 1\nboard\nR G R R\nB SURPRIZE:R B Y").After("swap 1,1 1,0") == ". LINE_V . .\nB G B Y");
}

TEST_CASE("A bursting flower opens only flowers") {
    CHECK(Board("BOMB FLOWER1 FLOWER1 Y FLOWER1").After("double 0,0") == ". . . Y FLOWER1");
}
