#include "leveldrawing/Tools.h"
#include <doctest/doctest.h>
#include <fmt/format.h>
#include "leveldrawing/History.h"

static constexpr Point here(5, 2);

// Everything in a cell, in a few words.
static std::string Of(const LEGrid& grid, Point p = here) {
    const LECell& cell = grid.At(p);
    std::string text = cell.Exists ? "" : "#";
    auto add = [&](bool is, const std::string& word) {
        if (is) text += (text.empty() ? "" : " ") + word;
    };
    auto colour = [](ChipColor color) { return color == ChipColor::NONE ? "" : ":" + EnumName(color); };
    if (cell.Type) add(true, cell.Type->Type + (cell.Type->Level > 0 ? std::to_string(cell.Type->Level) : "") + colour(cell.Type->Color));
    for (auto& layer : cell.Modifiers)
        add(true, fmt::format("+{}{}{}{}", EnumName(layer.Type), layer.Level, layer.Mirror ? "m" : "", colour(layer.Color)));
    add(cell.TileLevel, fmt::format("turf{}", cell.TileLevel));
    add(cell.Ivy, fmt::format("ivy{}", cell.Ivy));
    if (cell.Wall) add(true, fmt::format("wall{}{}", EnumName(cell.Wall->Orientation), cell.Wall->Level));
    if (cell.Undertile) add(true, fmt::format("gold{}x{}", cell.Undertile->Width, cell.Undertile->Height));
    add(cell.FoxRoad != FoxDirectionType::NONE, "road" + EnumName(cell.FoxRoad));
    add(cell.Jam, "jam");
    add(cell.Water, "water");
    add(cell.HourglassExit, "exit");
    add(cell.BirdBornPoint, "birds");
    add(cell.BornPoint, "spawn");
    add(cell.Nm, "quiet");
    add(cell.BonusPlus, "plus");
    add(cell.BonusMinus, "minus");
    for (auto& end : grid.Teleports())
        if (end.Pos == p) add(true, fmt::format("{}{}", EnumName(end.Type), end.Index));
    return text;
}

// Uses a tool: in "_stone l", l stands for a left click, r for a right one, + and - for the mouse wheel.
static void Do(LEGrid& grid, std::string_view words, Point p = here) {
    const size_t blank = words.find(' ');
    const LETool& tool = ToolOf(words.substr(0, blank));
    for (char key : words.substr(blank + 1))
        key == 'l' || key == 'r' ? tool.Click(grid, p, key == 'r') : tool.Scroll(grid, p, key == '+' ? 1.f : -1.f);
}

TEST_CASE("A left click takes the tool's piece one step further, a right click one step back") {
    // clang-format off
    struct { std::vector<const char*> clicks; const char* cell; } cases[] = {
        {{"_stone lllll"}, "STONE5"}, {{"_stone llllll"}, ""}, {{"_stone r"}, "STONE5"}, {{"_normalRed l", "_stone l"}, "STONE1"}, {{"_granite lll"}, ""},
        {{"_stone +"}, ""}, {{"_normalRed ll"}, ""}, {{"_normalBlue l", "_normalRed l"}, "RED"},
        {{"_block1 ll"}, "+BLOCK2"}, {{"_block1 lll"}, "+BLOCK1m"}, {{"_block1 llll"}, ""}, {{"_block1 llr"}, "+BLOCK1"},
        {{"box r-+"}, "+BOX4:RED"}, {{"box ll-"}, "+BOX2:PINK"}, {{"box +"}, ""}, {{"box_empty ll+"}, "BOX_EMPTY2:GREEN"},
        {{"surprize l-+"}, "+SURPRIZE1"}, {{"surprize l-"}, "+SURPRIZE1:PINK"}, {{"jar lllllllll"}, ""}, {{"jar r"}, "JAR:PINK"},
        {{"_wall l"}, "wallHORIZONTAL999"}, {{"_wall r"}, "wallBOTH999"}, {{"_foxRoad lllll"}, ""}, {{"_foxRoad lr"}, ""}, {{"_foxRoad r"}, "roadTOP"},
        {{"_tile r"}, "turf3"}, {{"ivy ll"}, "+IVY1 ivy2"}, {{"ivy llr"}, "ivy1"}, {{"ivy lll"}, ""},
        {{"bonusPlus l", "bonusMinus l"}, "minus"}, {{"bonusPlus lr"}, ""}, {{"_lockModifierCreate l"}, "+LOCK4"},
        {{"water l"}, "# water"}, {{"water ll"}, "#"}, {{"water l", "eraser l"}, ""}, {{"_tile l", "_jam l", "_cell l"}, "# jam"}, {{"_tile l", "eraser l"}, "#"},
        {{"_undertile l"}, "gold1x2"}, {{"_undertile r"}, "gold3x6"}, {{"_undertile lr"}, ""}, {{"_undertile llll"}, "gold3x6"}};
    // clang-format on
    for (auto& [clicks, cell] : cases) {
        LEGrid grid = LevelDrawing::New().Grid;
        // Removes the columns from 8 on, so that there is room for gold of at most three columns and seven rows.
        for (int x = 8; x < LEGrid::Width; ++x)
            for (int y = 0; y < LEGrid::Height; ++y) grid.RemoveCell({x, y});
        for (const char* click : clicks) Do(grid, click);
        CAPTURE(clicks[0]);
        CHECK(Of(grid) == cell);
    }
}

TEST_CASE("A new piece removes everything that can't share its cell") {
    struct {
        std::vector<const char*> clicks;
        const char* cell;
    } cases[] = {{{"_stone l", "_ice1 l"}, "+ICE1"},
                 {{"_ice1 l", "_stone l"}, "STONE1"},
                 {{"_wall l", "nm l"}, "quiet"},
                 {{"nm l", "_wall l"}, "wallHORIZONTAL999 quiet"},
                 {{"ivy l", "_stone l"}, "STONE1 ivy1"},
                 {{"ivy ll", "_stone l"}, "STONE1"},
                 {{"_undertile lll", "_jam l"}, "jam"},
                 {{"nm l", "_normalRed l"}, "RED"},
                 {{"_ice1 l", "_lockModifierCreate l", "_ice1 l"}, "+LOCK4 +ICE2"}};
    for (auto& [clicks, cell] : cases) {
        LEGrid grid = LevelDrawing::New().Grid;
        for (const char* click : clicks) Do(grid, click);
        CAPTURE(clicks[0]);
        CHECK(Of(grid) == cell);
    }
    // A tool that removes turf also removes everything that can't be combined with turf, such as a road.
    LEGrid grid = LevelDrawing::New().Grid;
    grid.In(here).TileLevel = 1;
    grid.In(here).FoxRoad = FoxDirectionType::TOP;
    Do(grid, "_fox l");
    CHECK(Of(grid) == "FOX");
}

TEST_CASE("A new teleport exit belongs to the first entrance without one") {
    LEGrid grid = LevelDrawing::New().Grid;
    const Point a(1, 3), b(2, 3), c(3, 3), d(4, 3), e(5, 3);
    for (Point p : {a, b, c, d}) Do(grid, "_teleport l", p);
    CHECK(Of(grid, d) == "Out1");
    Do(grid, "_teleport r", b);
    Do(grid, "_teleport l", e);
    CHECK((Of(grid, a) + Of(grid, b) + Of(grid, c) + Of(grid, e)) == "In1In0");
    grid.RemoveInvalidTeleports(); // the editor calls this when another tool is chosen
    CHECK((Of(grid, c) + Of(grid, d) + Of(grid, e)) == "In1Out1");
}

TEST_CASE("Spawn cells follow the top of the board until the designer places some") {
    LEGrid grid = LevelDrawing::New().Grid;
    Do(grid, "_cell l", {3, 0});
    CHECK(Of(grid, {3, 1}) == "spawn");
    Do(grid, "_cell l", {3, 0});
    CHECK((Of(grid, {3, 0}) + Of(grid, {3, 1})) == "spawn");
    Do(grid, "_born l", {4, 4});
    Do(grid, "eraser l", {3, 0});
    CHECK(Of(grid, {3, 1}) == "");
}

TEST_CASE("A held mouse button draws once in each cell that it enters") {
    LEGrid grid = LevelDrawing::New().Grid;
    LEInputManager input;
    int steps = 0;
    auto update = [&](LEPointer pointer) { input.Update(grid, pointer, [&] { ++steps; }); };
    update({.cell = here, .left = true}); // no tool is selected yet
    CHECK(steps == 0);
    input.SetState(&ToolOf("_normalRed"));
    for (int frame = 0; frame < 3; ++frame)
        for (int x : {3, 4, 7}) update({.cell = {frame ? 7 : x, 4}, .left = true, .right = true});
    CHECK(steps == 5);
    update({.left = true}); // the pointer leaves the board and returns
    update({.cell = {7, 4}, .left = true});
    update({.cell = {7, 4}, .left = true, .isBlocked = true});
    update({.cell = {7, 4}, .isBlocked = true});
    update({.cell = {7, 4}, .left = true});
    update({});
    // A drag that begins in a panel, for example to select a number, doesn't draw on the board.
    for (bool isBlocked : {true, false}) update({.cell = {2, 2}, .left = true, .isBlocked = isBlocked});
    CHECK(steps == 7);
    update({});
    // The pointer moves from the board onto the panel of tools, and back onto the board further down.
    for (int y : {1, 4, 8}) update({.cell = {0, y}, .left = true, .isBlocked = y == 4});
    CHECK(steps == 9);
    CHECK(Of(grid, {7, 4}) == "RED");
}

TEST_CASE("Undo and redo go through all edits") {
    LevelDrawing drawing = LevelDrawing::New();
    LEHistory history(drawing);
    auto edit = [&](const char* click) { Do(drawing.Grid, click), history.AddInputAction(drawing.Grid); };
    // "_stone +" turns the mouse wheel, which changes nothing with this tool. So these are only three steps.
    for (const char* click : {"_tile l", "_tile l", "_stone +", "_jam l"}) edit(click);
    history.StepBack(drawing);
    history.StepBack(drawing);
    CHECK(Of(drawing.Grid) == "turf1");
    edit("nm l");
    CHECK(history.Count() == 3);
    CHECK_FALSE(history.StepForward(drawing));

    // Another drawing replaces this one. Undoing that also restores goals and moves, which all other steps leave unchanged.
    drawing.Settings.MovesCount = 12;
    const LevelDrawing before = drawing;
    drawing = LevelDrawing::New();
    history.AddDrawing(before, drawing);
    edit("_jam l");
    drawing.Settings.MovesCount = 20;
    history.StepBack(drawing);
    CHECK(drawing.Settings.MovesCount == 20);
    history.StepBack(drawing);
    CHECK(fmt::format("{} {}", Of(drawing.Grid), drawing.Settings.MovesCount) == "turf1 quiet 12");
    history.StepForward(drawing);
    CHECK(fmt::format("{} {}", Of(drawing.Grid), drawing.Settings.MovesCount) == " 20");
}

TEST_CASE("Undo takes back the last click, whatever it was") {
    LevelDrawing drawing = LevelDrawing::New();
    LEHistory history(drawing);
    const Point in(1, 3), out(2, 3);
    auto edit = [&](const char* click, Point p) { Do(drawing.Grid, click, p), history.AddInputAction(drawing.Grid); };
    auto seen = [&] { return Of(drawing.Grid) + "/" + Of(drawing.Grid, in) + "/" + Of(drawing.Grid, out); };
    edit("_stone l", here);
    edit("_teleport l", in); // an entrance alone isn't part of the level yet
    history.StepBack(drawing);
    CHECK(seen() == "STONE1//");
    edit("_teleport l", in);
    edit("_teleport l", out);
    CHECK(seen() == "STONE1/In0/Out0");
    history.StepBack(drawing); // the entrance can't stay without its exit
    CHECK(seen() == "STONE1//");
    history.StepBack(drawing);
    CHECK(seen() == "//");
    history.StepForward(drawing);
    history.StepForward(drawing);
    CHECK(seen() == "STONE1/In0/Out0");

    // The board is cleared without recording a step. Undo followed by redo brings the pieces back. If the history has no steps
    // yet, undo alone does.
    drawing.Grid = LevelDrawing::New().Grid;
    history.StepBack(drawing);
    history.StepForward(drawing);
    CHECK(seen() == "STONE1/In0/Out0");
    history = LEHistory(drawing);
    drawing.Grid = LevelDrawing::New().Grid;
    history.StepBack(drawing);
    CHECK(seen() == "STONE1/In0/Out0");
}
