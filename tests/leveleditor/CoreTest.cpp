#include <doctest/doctest.h>
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Resources.h"
#include "leveleditor/LECore.h"
#include "match3/levelfiles/LevelText.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/WithSettings.h"
#include "tests/level/ScreensWorld.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"

// Simulates a designer's computer with a campaign of three levels, on which the editor can be closed and started again.
struct Desk : FreshDataFolder, ScreensWorld, LevelSource {
    Desk() {
        for (int number : {1, 7, 8})
            AtomicWrite(File(number),
                        fmt::format("idea Number {}\nmoves 20\ncolours R G B\ngoal ICE\n\nboard\n? ? ?+ICE1\n? ? ?\n", number));
        Resources::SetFolders({path / "content"});
        app.levels = this;
        StartAgain();
    }
    ~Desk() { Resources::SetFolders(former); }
    void StartAgain(int number = 0) {
        core.reset();
        AdmModule::editorLevel = number;
        core = std::make_unique<LECore>(app);
        core->Start();
    }
    std::shared_ptr<const LevelStructure> GetLevelStructure(int) override { return nullptr; }
    std::string File(int number) const { return *this / fmt::format("content/levels/campaign/{}.level", number); }
    std::string Board(int number) const {
        return Files::ReadOrFail(File(number)).substr(Files::ReadOrFail(File(number)).find("board\n") + 6);
    }

    // Uses a tool on a cell, as a click does. Then calls what the editor calls in the next frame.
    void Click(const char* tool, Point cell) {
        ToolOf(tool).Click(core->drawing.Grid, core->drawing.corner + cell, false);
        core->AddInputAction();
        core->Keep();
    }
    void SetMoves(int moves) {
        core->Settings().MovesCount = moves;
        core->Changed();
        core->Keep();
    }
    void Undo() {
        core->InputHistoryStepBack();
        core->Keep();
    }
    void Redo() {
        core->InputHistoryStepForward();
        core->Keep();
    }
    std::string Seen() const { // for example "7: 20 moves, STONE1"
        std::string seen = fmt::format("{}: {} moves", core->Number(), core->Settings().MovesCount);
        LEGrid::ForEach([&](Point p) {
            if (auto& type = core->drawing.Grid.At(p).Type) seen += fmt::format(", {}{}", type->Type, std::max(0, type->Level));
        });
        return seen;
    }
    std::unique_ptr<LECore> core;
    const std::vector<std::string> former = Resources::SetFolders({});
};

TEST_CASE("Undo works across a save, and the next save writes what is visible") {
    Desk desk;
    desk.core->OpenNumber(7);
    const std::string before = desk.Board(7);
    desk.Click("_stone", {0, 0});
    desk.SetMoves(15);
    desk.StartAgain();
    CHECK(desk.Seen() == "7: 15 moves, STONE1");
    desk.core->SaveText();
    CHECK(desk.Board(7) == "s ? ?+ICE1\n? ? ?\n");
    desk.Undo();
    CHECK(desk.Seen() == "7: 20 moves");
    desk.core->SaveText();
    CHECK(desk.Board(7) == before);
    CHECK(LevelText::Parse(Files::ReadOrFail(desk.File(7)), "7.level").record.MovesCount == 20);
    desk.Redo();
    desk.core->SaveText();
    CHECK(desk.Board(7) == "s ? ?+ICE1\n? ? ?\n");
}

TEST_CASE("Undo brings back exactly the file that a save has replaced") {
    Desk desk;
    const std::string wide = "idea A wide one\n// by hand\nmoves 20\ncolours R G B\ngoal ICE\n\nboard\n? ? ?+ICE1 ?\n? ? ? ?\n? ? ? ?\n";
    AtomicWrite(desk.File(8), wide);
    desk.core->OpenNumber(8);
    desk.Click("_granite", {0, 0}); // this drawing is never saved
    desk.core->OpenNumber(7);
    desk.Click("_stone", {1, 0});
    SUBCASE("with another level's number") { desk.core->Settings().LevelId = 8; }
    SUBCASE("with a copy that has another level's number") {
        desk.core->Settings().LevelId = 8;
        const LevelStructure copy = desk.core->drawing.Result();
        desk.core->OpenLevel(copy, "copy");
    }
    CHECK(desk.core->TextReplaces() == Containing("There is another level 8 in the campaign: \"A wide one\""));
    desk.core->SaveText();
    const std::string newer = Files::ReadOrFail(desk.File(8));
    CHECK(desk.core->TextReplaces() == "");
    desk.StartAgain();
    CHECK(desk.Seen() == "8: 20 moves, STONE1");
    CHECK(desk.core->IsSaved());
    desk.Undo();
    CHECK(desk.Seen() == "8: 20 moves");
    desk.core->SaveText();
    CHECK(Files::ReadOrFail(desk.File(8)) == wide);
    desk.Redo();
    desk.core->SaveText();
    CHECK(Files::ReadOrFail(desk.File(8)) == newer);
    desk.Undo();
    desk.Undo();
    CHECK(desk.Seen() == "8: 20 moves, GRANITE1");
}

TEST_CASE("Saving a new level under a number doesn't lose another new level that isn't saved yet") {
    Desk desk;
    desk.core->NewLevel();
    desk.Click("_stone", {0, 0});
    desk.core->NewLevel();
    desk.Click("_granite", {0, 0});
    desk.core->Settings().LevelId = 9;
    desk.core->SaveText();
    desk.core->NewLevel();
    CHECK(desk.core->history.UndoSwitchesDrawing());
    desk.Undo();
    CHECK(desk.Seen() == "0: 33 moves, STONE1");
}

TEST_CASE("Saving replaces a broken level file, and keeps a copy of it") {
    Desk desk;
    const std::string broken = Files::ReadOrFail(desk.File(7)) + "? ? ? ? ?\n";
    for (int opened : {7, 8}) {
        AtomicWrite(desk.File(7), LevelText::Change("", "7.level", {}, LevelDrawing::New().Result(), {}));
        desk.core->OpenNumber(opened);
        desk.Click("_stone", {0, 0});
        desk.core->Settings().LevelId = 7;
        AtomicWrite(desk.File(7), broken);
        CHECK(desk.core->TextReplaces() == Containing("file is broken"));
        desk.core->SaveText();
        CHECK(LevelText::Parse(Files::ReadOrFail(desk.File(7)), "7.level").record.TypePattern[0][0]->Type == "STONE");
        CHECK(Files::ReadOrFail(desk / "LevelEditor/broken-7.level") == broken);
    }
}

TEST_CASE("A new level's file looks like all others") {
    Desk desk;
    desk.core->NewLevel();
    desk.core->Settings().LevelId = 9;
    desk.core->Settings().ChipTypeSpawnBalance.at(1).Val1 = 50;
    desk.core->SaveText();
    const std::string text = Files::ReadOrFail(desk.File(9));
    CHECK(text == Containing("\ncolours   R G:0.5 B Y O\n"));
    desk.core->SaveText();
    CHECK(Files::ReadOrFail(desk.File(9)) == text);
}

TEST_CASE("Every unsaved drawing is restored") {
    Desk desk;
    desk.core->OpenNumber(7);
    desk.Click("_stone", {0, 0});
    desk.core->OpenNumber(7); // shows the saved level; undo leads back to the drawing
    CHECK(desk.Seen() == "7: 20 moves");
    desk.Click("_granite", {0, 0});
    SUBCASE("after a kill") {
        desk.StartAgain();
        CHECK(desk.Seen() == "7: 20 moves, GRANITE1");
        desk.Undo();
        CHECK(desk.Seen() == "7: 20 moves");
        desk.Undo();
        CHECK(desk.Seen() == "7: 20 moves, STONE1");
    }
    SUBCASE("after going back to an earlier drawing and changing it") {
        desk.Undo();
        desk.Undo();
        CHECK(desk.Seen() == "7: 20 moves, STONE1");
        desk.Click("_flower", {1, 1});
        desk.StartAgain();
        CHECK(desk.Seen() == "7: 20 moves, STONE1, FLOWER1");
    }
    SUBCASE("after the board was cleared") {
        desk.core->ClearLvl();
        desk.core->Keep();
        desk.StartAgain();
        desk.Undo();
        desk.Undo();
        CHECK(desk.Seen() == "7: 20 moves, GRANITE1");
    }
}

TEST_CASE("Undo leads back to the unsaved drawing, whatever was opened by mistake") {
    Desk desk;
    LevelStructure other = LevelDrawing::New().Result();
    other.LevelId = 7;
    const std::function<void()> mistakes[] = {[&] { desk.core->NewLevel(); }, [&] { desk.core->OpenNumber(8); },
                                              [&] { desk.core->OpenLevel(other, "copy"); },
                                              [&] { desk.core->OpenLevel(other, "production"); }};
    desk.core->OpenNumber(7);
    desk.Click("_stone", {0, 0});
    for (auto& mistake : mistakes) {
        mistake();
        CHECK(desk.core->UndoSwitchesDrawing());
        desk.Undo();
        CHECK(desk.Seen() == "7: 20 moves, STONE1");
        CHECK(desk.core->Origin() == "campaign");
    }
    desk.core->NewLevel(); // once something is drawn in the new level, undo no longer returns to level 7
    desk.Click("_granite", {0, 0});
    for (int i = 0; i < 3; ++i) desk.Undo();
    CHECK(desk.core->Number() == 0);
    desk.Redo();
    CHECK(desk.Seen() == "0: 33 moves, GRANITE1");
}

TEST_CASE("Copies and levels from the server are restored separately") {
    Desk desk;
    LevelStructure level = LevelText::Parse("moves 20\ncolours R G B\ngoal ICE\n\nboard\n? ? ?+ICE1 ? ?\n? ? ? ? ?\n", "7.level").record;
    const std::pair<std::string, const char*> places[] = {{"campaign", "_stone"}, {"copy", "_granite"}, {"production", "_flower"}};
    for (auto& [place, tool] : places) {
        place == "campaign" ? desk.core->OpenNumber(7) : desk.core->OpenLevel(level, place);
        CHECK(desk.Seen() == "7: 20 moves");
        desk.Click(tool, {0, 0});
    }
    desk.StartAgain();
    CHECK(desk.Seen() == "7: 20 moves, FLOWER1");
    CHECK_FALSE(desk.core->IsSaved());
    desk.Undo();
    CHECK(desk.Seen() == "7: 20 moves");
    desk.core->OpenLevel(level, "copy");
    desk.Undo();
    CHECK(desk.Seen() == "7: 20 moves, GRANITE1");
    desk.core->OpenNumber(7);
    desk.Undo();
    CHECK(desk.Seen() == "7: 20 moves, STONE1");

    // After a restart, a level that was only looked at and a draft that was uploaded still count as saved.
    level.LevelId = 9;
    desk.core->OpenLevel(level, "production");
    desk.StartAgain();
    CHECK(desk.Seen() == "9: 20 moves");
    CHECK(desk.core->IsSaved());
    desk.Click("_stone", {0, 0});
    const LECore::Upload upload = desk.core->StartUpload();
    desk.core->OnUploaded(upload, 100001);
    desk.StartAgain();
    CHECK(desk.Seen() == "9: 20 moves, STONE1");
    CHECK(desk.core->IsSaved());
    CHECK(desk.core->Settings().id == 100001);
    const LECore::Upload slow = desk.core->StartUpload();
    desk.Click("_stone", {1, 0}); // changed during the upload
    desk.core->OnUploaded(slow, 100002);
    CHECK_FALSE(desk.core->IsSaved());
}

TEST_CASE("After a test play that led on to a level of the server, the editor opens that level") {
    Desk desk;
    auto level = std::make_shared<LevelStructure>(LevelText::Parse(Files::ReadOrFail(desk.File(7)), "7.level").record);
    level->GroupId = 9; // as in an event that uses a board of the campaign
    for (auto& [id, server, group] : {std::tuple{7, "", 1}, {5007, "https://levels", 9}, {0, "https://levels", 1}}) {
        const WithSettings own([&](GameSettings& settings) { settings.levelServer = server; });
        level->id = id;
        desk.core->OnPlayed(level, "default", nullptr);
        CHECK(desk.core->Settings().GroupId == group);
    }
}

TEST_CASE("An event's level that was played in the game is still in the editor after a restart") {
    Desk desk;
    auto level = std::make_shared<LevelStructure>(LevelDrawing::New().Result());
    level->LevelId = 7;
    level->GroupId = 9;
    desk.core->OnPlayed(level, "", nullptr);
    desk.Click("_stone", {0, 0});
    desk.StartAgain();
    CHECK(desk.Seen() == "7: 33 moves, STONE1");
}

TEST_CASE("A copy with a board of another size is saved as it is") {
    for (const char* board : {"? ?+ICE1\n? ?\n", "? ? ? ? ?+ICE1 ?\n? ? ? ? ? ?\n? ? ? ? ? ?\n", "R ? ?\n? ? ?+ICE1\n"}) {
        Desk desk;
        const LevelStructure copy = LevelText::Parse(std::string("moves 12\ncolours R G B\ngoal ICE\n\nboard\n") + board, "7.level").record;
        desk.core->OpenLevel(copy, "copy");
        desk.core->SaveText();
        const CampaignLevel saved = LevelText::Parse(Files::ReadOrFail(desk.File(7)), "7.level");
        CAPTURE(board);
        CHECK(saved.idea == "Number 7");
        CHECK(saved.record.MovesCount == 12);
        CHECK(saved.record.GetWidth() == copy.GetWidth());
        CHECK(saved.record.GetHeight() == copy.GetHeight());
        CHECK(saved.record.ModifierPattern == copy.ModifierPattern);
    }
}

TEST_CASE("A replaced copy that undo has brought back can be saved into the campaign") {
    Desk desk;
    desk.core->OpenNumber(7);
    desk.Click("_stone", {0, 0});
    desk.core->SaveCopy();
    desk.Undo();
    desk.core->SaveCopy();
    desk.Undo();
    CHECK(desk.Seen() == "7: 20 moves, STONE1");
    desk.core->SaveText();
    CHECK(desk.Board(7) == "s ? ?+ICE1\n? ? ?\n");
    desk.TakeErrors(); // this campaign has no pictures, from which the picture of a copy is painted
}

TEST_CASE("A copy that couldn't be opened again isn't saved") {
    Desk desk;
    desk.core->OpenNumber(7);
    desk.core->Settings().ChipModifierSpawnBalance.at(0).Val1 = 3; // the maximum is still 0
    CHECK_THROWS_WITH(desk.core->SaveCopy(), "ChipModifierSpawnBalance[0]: the maximum of ICE is less than its minimum");
}

TEST_CASE("Opening a level that doesn't exist shows an error") {
    Desk desk;
    desk.core->OpenNumber(7);
    desk.StartAgain(9999);
    CHECK(desk.Seen() == "7: 20 moves");
    CHECK(desk.core->TakeTrouble() == "Level 9999 can't be opened.\nthere is no level 9999");
}

TEST_CASE("Numbers that the program has tuned in the meantime are kept and shown") {
    Desk desk;
    desk.core->OpenNumber(7);
    auto tune = [&](int moves) {
        std::string text = Files::ReadOrFail(desk.File(7));
        text.replace(text.find("moves"), 8, fmt::format("moves {}", moves));
        AtomicWrite(desk.File(7), text);
    };
    tune(25);
    desk.Click("_stone", {0, 0});
    desk.core->SaveText();
    CHECK(desk.Seen() == "7: 25 moves, STONE1");
    desk.Click("_granite", {1, 0});
    desk.core->SaveText();
    CHECK(LevelText::Parse(Files::ReadOrFail(desk.File(7)), "7.level").record.MovesCount == 25);
    tune(30);
    for (int frame = 0; frame < 60; ++frame) desk.core->Update({});
    CHECK(desk.Seen() == "7: 30 moves, STONE1, GRANITE1");
    CHECK(desk.core->IsSaved());
    desk.Undo();
    CHECK(desk.Seen() == "7: 25 moves, STONE1, GRANITE1");
}

TEST_CASE("Somebody else's changes are never replaced without asking") {
    Desk desk;
    desk.core->OpenNumber(7);
    desk.Click("_stone", {0, 0});
    CHECK(desk.core->TextReplaces() == "");
    std::string theirs = Files::ReadOrFail(desk.File(7));
    theirs.replace(theirs.rfind("? ? ?"), 5, "? B ?");
    AtomicWrite(desk.File(7), theirs);
    SUBCASE("immediately") {}
    SUBCASE("at the next start") { desk.StartAgain(); }
    CHECK(desk.core->TextReplaces() == Containing("has changed in the campaign"));
    desk.core->SaveText();
    CHECK(desk.Seen() == "7: 20 moves, STONE1");
    CHECK(desk.core->TextReplaces() == "");
    desk.Undo();
    CHECK(desk.Seen() == "7: 20 moves, BLUE0");
    CHECK(desk.core->TextReplaces() == "");
    desk.core->SaveText();
    CHECK(Files::ReadOrFail(desk.File(7)) == theirs);
}
