#include <doctest/doctest.h>
#include "leveldrawing/CellLooks.h"
#include "leveldrawing/LevelSaving.h"
#include "leveldrawing/PaintCanvas.h"
#include "leveldrawing/Tools.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/mechanics/BornManager.h"

static const std::string text = R"(// Nobody else may touch this.
draft
idea      A small pond      // as in the park
moves     20
colours   R G B
goal      ICE
sign      i ?+ICE2
lesson    swap 0,1 1,1  light 0,1 1,1
text      tutor.pond

board
# ? i
? ? ?     // the shore
? ? ~
)";

static std::string Saved(const std::function<void(LevelDrawing&)>& draw, const std::string& file = text) {
    LevelDrawing drawing = LevelDrawing::Open(LevelText::Parse(text, "7.level").record);
    draw(drawing);
    return LevelSaving::Text(drawing, file, "7.level");
}
static void Click(LevelDrawing& drawing, const char* tool, Point cell) { ToolOf(tool).Click(drawing.Grid, drawing.corner + cell, false); }
static std::string With(std::string text, std::initializer_list<std::pair<const char*, const char*>> changes) {
    for (auto& [from, to] : changes) {
        REQUIRE(text == Containing(from));
        text.replace(text.find(from), std::string_view(from).size(), to);
    }
    return text;
}

TEST_CASE("Saving changes only the lines that differ") {
    CHECK(Saved([](LevelDrawing&) {}) == text);
    CHECK(Saved([](LevelDrawing& drawing) { drawing.Settings.MovesCount = 18; }) ==
          With(text, {{"draft\n", ""}, {"moves     20", "moves     18"}}));
    // A cell with a long text gets a short name ("sign"), so that the columns stay aligned.
    CHECK(Saved([](LevelDrawing& drawing) { Click(drawing, "_stone", {1, 1}); }) ==
          With(text, {{"draft\n", ""}, {"?+ICE2\n", "?+ICE2\nsign      s STONE1\n"}, {"? ? ?     //", "? s ?     //"}}));
    // Changes that somebody else has made in the meantime are kept.
    const std::string tuned = With(text, {{"moves     20", "moves     25"}});
    CHECK(Saved([](LevelDrawing& drawing) { Click(drawing, "_tile", {0, 1}); }, tuned) ==
          With(tuned, {{"draft\n", ""}}) + "\nturf\n#..\n1..\n..~\n");
}

TEST_CASE("When a board grows, the cells of its lesson are moved along") {
    const std::string saved = Saved([](LevelDrawing& drawing) { Click(drawing, "_cell", {-1, 1}); });
    const CampaignLevel level = LevelText::Parse(saved, "7.level");
    CHECK(level.record.GetWidth() == 4);
    CHECK(level.lesson[0].move == "swap 1,1 2,1");
    CHECK(level.lesson[0].lit == std::vector<Point>{{1, 1}, {2, 1}});
    CHECK(saved == StartingWith("// Nobody else"));
}

TEST_CASE("A test play gets only what the board can build") {
    LevelDrawing drawing = LevelDrawing::Open(LevelText::Parse(text, "7.level").record);
    // Neither a bomb nor a piece with a paw can carry a key, so the key is left out.
    for (const char* tool : {"_bonusBomb", "_lockKeyModifier"}) Click(drawing, tool, {0, 1});
    for (const char* tool : {"_foxMoveModifier", "_lockKeyModifier"}) Click(drawing, tool, {1, 1});
    Click(drawing, "surprize", {0, 2});
    Click(drawing, "_cell", {2, 2}); // draws a cell on the water
    const LevelStructure result = drawing.Result();
    CHECK(result.GetModifiers(0, 1).empty());
    CHECK(result.GetModifiers(1, 1) == std::vector<ModifierTypeStruct>{{ModifierType::FOXMOVE}});
    CHECK(result.GetFieldValue(2, 2));
    CHECK_FALSE(result.GetTunerWater(2, 2));
    // The designer hasn't chosen what sacks contain, so they get four kinds of bonuses.
    CHECK(result.SurprizeChipTypeSpawnBalance->size() == 4);
    // The editor lists all kinds of pieces, but the level stores only those whose weight isn't 0.
    CHECK(result.ChipTypeSpawnBalance.size() == 3);
    CHECK(drawing.Settings.ChipTypeSpawnBalance.size() == 11);
}

TEST_CASE("Water that was drawn over a cell stays water") {
    LevelStructure level = LevelText::Parse(text, "7.level").record;
    level.FieldValues[2][2] = 1;
    CHECK(LevelDrawing::Open(level).Result().GetTunerWater(2, 2));
}

TEST_CASE("A cell drawn on water looks like a cell, and pieces fall into it") {
    LevelDrawing drawing = LevelDrawing::New();
    for (const char* tool : {"water", "_cell"}) Click(drawing, tool, {3, 0});
    for (auto& look : LooksOf(drawing.Grid, {3, 0})) CHECK(look.name != "LE_WATER");
    CHECK((*drawing.Result().BornPoints)[3][0]);
}

TEST_CASE("A level into which nothing falls stays like that, with or without a level file") {
    LevelStructure level = LevelText::Parse(text, "7.level").record;
    level.BornPoints.reset(); // a record from a level server may lack this map; then no pieces fall in
    const LevelDrawing drawing = LevelDrawing::Open(level);
    CHECK(BornManager(drawing.Result()).Borns().empty());
    CHECK(BornManager(LevelText::Parse(LevelSaving::Text(drawing, "", "9.level"), "9.level").record).Borns().empty());
    CHECK(BornManager(LevelDrawing::New().Result()).Borns().size() == LEGrid::Width);
}

TEST_CASE("An obstacle whose level has no picture looks like the highest one, and the editor writes the level on it") {
    auto make = [](const std::string& row, int ground) {
        const std::string maps = fmt::format("turf\n...1\n\nwalls {}\n|...\n", ground);
        LevelStructure level = LevelText::Parse("moves 9\ncolours R G\n\nboard\n" + row + " R\n\n" + maps, "7.level").record;
        (*level.TilesPattern)[3][0] = ground;
        return level;
    };
    const LevelStructure harder = make("GRANITE9 R+BLOCK9 R+GROUND_WITH_CHIP9", 9);
    const bool isSame = LevelPicture(harder) == LevelPicture(make("GRANITE2 R+BLOCK2 R+GROUND_WITH_CHIP4", 3));
    CHECK(isSame);
    const LevelDrawing drawing = LevelDrawing::Open(harder);
    std::string told;
    for (int x = 0; x < 4; ++x)
        for (auto& look : LooksOf(drawing.Grid, drawing.corner + Point(x, 0)))
            if (!look.text.empty()) told += look.sprite + ": " + look.text + " ";
    CHECK(told == "granite-2: 9 wall-upright-3: 9 chain-2: 9 earth-over-piece-4: 9 turf-3: 9 ");
}

TEST_CASE("A web that takes two hits looks stronger in the editor, too") {
    const std::string webs = "moves 9\ncolours R G\n\nboard\nSPIDERWEB_METAL_1_TYPE SPIDERWEB_METAL_2_TYPE\n";
    const LevelDrawing drawing = LevelDrawing::Open(LevelText::Parse(webs, "7.level").record);
    CHECK(LooksOf(drawing.Grid, drawing.corner)[1].sprite != LooksOf(drawing.Grid, drawing.corner + Point(1, 0))[1].sprite);
}

TEST_CASE("A level that can't be opened says why") {
    LevelStructure wide;
    wide.FieldValues.assign(14, std::vector<int>(9, 1));
    CHECK_THROWS_WITH(LevelDrawing::Open(wide), "the board is 14 x 9; the editor can open at most 12 x 9");
    LevelDrawing empty;
    CHECK_THROWS_WITH(empty.Result(), "the board has no cell");
}

TEST_CASE("A level file contains the whole level, or the error says why it can't") {
    LevelStructure level = LevelText::Parse(text, "7.level").record;
    const std::string written = LevelText::Change("", "9.level", {}, level, {});
    CHECK(LevelText::Parse(written, "9.level").record.MovesCount == 20);
    level.CharginMechanismPosition = {1, 1};
    CHECK_THROWS_WITH(LevelText::Change("", "9.level", {}, level, {}), "9.level: a level file can't describe everything in this level");
    CHECK_THROWS_WITH(Saved([](LevelDrawing& drawing) { drawing.Settings.MovesCount = 0; }),
                      "7.level:3:11: \"0\" is no number from 1 to 999");
}

TEST_CASE("A level record with unusual spellings can be saved") {
    const std::string saved = Saved([](LevelDrawing& drawing) {
        drawing.Settings.LevelTasksData = {{LevelTaskType::REMOVE_BONUS, {{"bonusType", "bomb"}, {"amount", "2"}}}};
        // A weight uses only Val1. Val2 can be left over from an earlier setting with a minimum and a maximum, and must not get
        // into the file.
        for (auto& row : drawing.Settings.ChipTypeSpawnBalance) row.Val2 = 3;
    });
    CHECK(saved == With(text, {{"draft\n", ""}, {"ICE\n", "BONUS BOMB 2\n"}}));
}

TEST_CASE("A board that loses its outer column can be saved again") {
    std::string wide = "moves 20\ncolours R G B\ngoal ICE\nlesson swap 1,1 2,1\ntext tutor.pond\n\nboard\n", narrow;
    for (int y = 0; y < 9; ++y) wide += "? ? ? ?+ICE1 ? ? ? ? ? ? ? ?\n";
    LevelStructure smaller = LevelText::Parse("moves 20\ncolours R G B\ngoal ICE\n\nboard\n? ? ?+ICE1\n? ? ?\n", "7.level").record;
    narrow = LevelText::Change(wide, "7.level", LevelText::Parse(wide, "7.level").record, smaller, {-1, 0});
    const CampaignLevel read = LevelText::Parse(narrow, "7.level");
    CHECK(read.record.GetWidth() == 3);
    CHECK(read.record.GetHeight() == 2);
    CHECK(read.lesson.at(0).move == "swap 0,1 1,1");
}
