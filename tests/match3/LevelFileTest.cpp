#include "foundation/CollectionUtils.h"
#include "tests/match3/Board.h"

TEST_CASE("The error about a faulty level says where and why") {
    struct {
        const char *text, *error;
    } cases[] = {
        {"", "3.level:1:1: there is no board"},
        {"moves 9", "3.level:1:1: there is no board"},
        {"board\nR G", "3.level:2:1: a line \"moves 20\" is missing"},
        {"moves 0\nboard\nR", "3.level:1:7: \"0\" is no number from 1 to 999"},
        {"goal REMOVE_ICE", "3.level:1:6: there is no goal \"REMOVE_ICE\"; docs/levels.md lists them"},
        {"goal COLOR R", "3.level:1:12: after \"R\", write how many"},
        {"goal COLOR R 9 B 9", "3.level:1:16: nothing more belongs here"},
        {"moves 9\nboard\nR G\nB", "3.level:4:1: row 2 has 1 cells, the first one 2"},
        {"moves 9\nboard\nR G\nturf\n1.", "3.level:4:1: write an empty line before \"turf\""},
        {"moves 9\nboard\nR OWL", "3.level:3:3: row 1, cell 2: \"OWL\" is no piece; docs/levels.md lists them"},
        {"moves 9\nboard\nR G+ICE", "3.level:3:3: row 1, cell 2: ICE needs a level, like ICE1"},
        {"moves 9\nboard\nR G\n\nturf\n9.", "3.level:6:1: row 1, cell 1: '9' isn't allowed in the map turf; use . 1 2 3"},
        {"moves 9\nboard\nR G B\n\ngold\naaa",
         "3.level:6:1: row 1, cell 1: gold \"a\" is 3 x 1; sizes are 1x2 2x1 2x4 4x2 3x6 6x3 4x8 8x4"},
        {"moves 9\nboard\nR #\n\nteleports\naA", "3.level:6:2: row 1, cell 2: the teleport 'A' is in a hole"},
        {"moves 9\ncover FOXMOVE 2.5..3", "3.level:2:15: \"2.5\" is no whole number from 0 to 999"},
        {"moves 9\ncover FOXMOVE 3..2\nboard\nR G",
         "3.level: ChipModifierSpawnBalance[0]: the maximum of FOXMOVE is less than its minimum"},
        {"moves 9\nspawn OWL 1\nboard\nR G", "3.level: ChipTypeSpawnBalance[0]: there is no piece \"OWL\""},
    };
    for (auto& [text, error] : cases) CHECK_THROWS_WITH(LevelText::Parse(text, "3.level"), error);
}

TEST_CASE("A level from a level server that can't be built is refused, and the error says why") {
    const std::string whole = R"({"FieldValues":[[1],[1]],"TypePattern":[[null],[null]],"ModifierPattern":[[[]],[[]]]})";
    const struct {
        std::string part, faulty, error;
    } cases[] = {
        {R"(,"ModifierPattern":[[[]],[[]]])", "", "ModifierPattern: 0 columns, the board has 2"}, // all covers are missing
        {"[[[]],[[]]]", R"([[[]],[[{"Type":"GLASS","Level":6}]]])", "ModifierPattern[1][0]: GLASS has 5 levels"},
        {"[[null],[null]]", "[[null],[null,null]]", "TypePattern[1]: 2 rows, the board has 1"},
        {"[[null],[null]]", R"([[null],[{"Type":"OWL"}]])", "TypePattern[1][0]: there is no piece \"OWL\""},
        {"]]]}", R"(]]],"undertilePattern":[["3|1"],[null]]})", "undertilePattern[0][0]: 3|1 extends beyond the board's edge"},
        {"]]]}", R"(]]],"Teleports":[{"In":{"X":0,"Y":0},"Out":{"X":2,"Y":0}}]})", "Teleports[0]: no cell at [2:0] "},
    };
    auto read = [](const std::string& json) { return LevelStructure::FromLevelServer(json, 100001, 1, "default", 7, 1, "2.0.0"); };
    CHECK(read(whole).GetWidth() == 2);
    for (auto& [part, faulty, error] : cases) {
        std::string json = whole;
        CHECK_THROWS_WITH(read(json.replace(json.find(part), part.size(), faulty)), error.c_str());
    }
}

TEST_CASE("The error about a faulty moves file says where and why") {
    struct {
        const char *text, *error;
    } cases[] = {
        {"// fine\nswop 1,2 1,3", "m:2: \"swop\" is unknown; entries are swap double tap hammer pick hand booster"},
        {"swap 1,2", "m:1: swap needs two cells, like 3,4"},
        {"pick 1;2", "m:1: \"1;2\" is no cell; write cells like 3,4"},
        {"booster ROPE", "m:1: boosters are LINE BOMB LIGHTNING ROCKET"},
        {"@x tap 1,1", "m:1: \"@x\" is no frame"},
    };
    for (auto& [text, error] : cases) CHECK_THROWS_WITH(HeadlessGame::ParseMoves(text, "m"), error);
}

TEST_CASE("The opening board depends only on its seed") {
    std::string text = "moves 9\ncolours R G B Y O\ngoal ICE\nboard\n";
    for (int row = 0; row < 6; ++row) text += "? ? ? ? ? ?\n";
    auto level = LevelText::Parse(text, "1.level").record;
    GameCore core({}, StartLevel(std::make_shared<LevelStructure>(level), 0, Match3GameReason::Common, {}, 12345));
    CHECK(BoardText::Of(core) == "R G R O O R\nO B G B Y Y\nG R B R O Y\nG Y Y O O B\nO B O O B G\nY G R G R O\n");
    CHECK(core.Random.GetCycle() == 36);
    CHECK(core.Random.State() == 3674599365);
    CHECK(core.HintManager.GetAllPossibleMoves(false).size() == 7);
}

TEST_CASE("A board without a possible move gets one") {
    // No shuffle can make a move possible, so pieces are recoloured.
    auto level = LevelText::Parse("moves 9\ncolours R\ngoal ICE\nboard\nR G B\nY O E", "1.level").record;
    GameCore core({}, StartLevel(std::make_shared<LevelStructure>(level), 0, Match3GameReason::Common, {}, 1));
    CHECK(core.HintManager.GetAllPossibleMoves(false).size() == 1);
    CHECK(core.Random.GetCycle() == 200 * 5);
}

TEST_CASE("The numbers that levels use for their contents never change") {
    CHECK(EnumValue<ModifierType>("SURPRIZE") == static_cast<ModifierType>(130));
    CHECK(EnumValue<ChipTypes>("BOX_EMPTY") == static_cast<ChipTypes>(1700));
    CHECK(EnumValue<LevelTaskType>("REMOVE_SIMPLE_BOX") == static_cast<LevelTaskType>(23));
}

// The red pieces are too far apart for any move, so the board is shuffled after the test has set off the bomb. Some of these
// shuffles leave four red pieces in a square.
TEST_CASE("A square left by a shuffle is matched before the level can end") {
    EngineLog::SetPrinting(false);
    int squares = 0;
    for (const char* reds : {"4", "5"})
        for (uint32_t seed = 1; seed <= 30; ++seed) {
            auto level = LevelText::Parse("moves 9\ncolours R\nflags BlockingHoles\ngoal COLOR R " + std::string(reds) +
                                              "\nboard\nR G B R Y # #\nO R E P R # #\nG B R Y O # BOMB",
                                          "1.level")
                             .record;
            level.BornPoints.reset();
            HeadlessGame game(std::make_shared<LevelStructure>(level), seed);
            game.RunUntilStable();
            game.Play(HeadlessGame::ParseMoves("double 6,2", "m").at(0));
            game.RunUntilStable();
            const bool hadSquare = !game.core.Grid.GetAllBonusCells().empty(); // a square becomes a rocket
            squares += hadSquare;
            CHECK(game.Result() == (hadSquare && *reds == '4' ? Match3GameResult::PlayerWin : Match3GameResult::GameOn));
            const auto moves = game.core.HintManager.GetAllPossibleMoves(false);
            CHECK(Contains(moves, game.core.HintManager.Hint().value()));
        }
    CHECK(squares > 0);
    EngineLog::SetPrinting(true);
}
