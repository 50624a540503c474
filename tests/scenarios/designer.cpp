#include "commands/core/PlayerPatchManager.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "foundation/GameSettings.h"
#include "level/view/Match3Utils.h"
#include "leveleditor/LevelEditorUI.h"
#include "match3/levelfiles/LevelText.h"
#include "tests/helpers/CampaignCopy.h"
#include "tests/helpers/Way.h"

// A scripted player who designs levels in the editor.
struct Designer : ScriptedPlayer {
    explicit Designer(const ScriptedPlayer& player) : ScriptedPlayer(player) {}

    // ---- drawing
    void ClickAt(Point cell, int button = 0) {
        const Vec2 place = Match3Utils::GridToScreen(cell);
        Pointer::Down(place, 0, button);
        body->Frame();
        Pointer::Up(place, 0, button);
        body->Frame();
    }
    void Click(const char* tool, Point cell, int times = 1) {
        Tap(tool);
        for (int i = 0; i < times; ++i) ClickAt(cell);
    }
    void Write(const std::string& field, const std::string& text) { // replaces the text in the field
        Tap(field + "/input");
        Press("End");
        for (int i = 0; i < 12; ++i) Press("Backspace");
        Type(text);
    }
    void Hold(const std::string& key) {
        Pointer::Press(key);
        for (int i = 0; i < 100; ++i) {
            body->Frame();
            Pointer::Press(key, true);
        }
        Pointer::Release(key);
        body->Frame();
    }
    void PressWithControl(const std::string& key) {
        Pointer::Press("Left Ctrl");
        Press(key);
        Pointer::Release("Left Ctrl");
    }
    void Choose(const std::string& dropdown, const std::string& option) {
        Tap(dropdown);
        Tap("items/" + option);
    }
    void Open(const char* button) { // opens a panel
        Tap(button);
        Frames(0.05f);
        ++panels;
        Show(std::string("panel-") + button);
    }

    // ---- test plays
    void WaitForEditor() {
        FramesUntil("the editor", [&] { return game->fsm.Get<LevelEditorState>() && UiManager::GetUI<LevelEditorUI>(); });
        Frames(0.05f);
    }
    int FramesUntil(const std::string& what, const std::function<bool()>& isThere) {
        int frames = 0;
        for (; !isThere(); ++frames) {
            if (frames > 1200) throw Error("Timed out while waiting for " + what);
            body->Frame();
        }
        return frames;
    }
    void Play() {
        Tap("_playBtn");
        const int frames = FramesUntil("the first move", [&] {
            return game->fsm.Get<Match3State>() && GameCore::Instance().InputManager.IsInputAllowed() &&
                   GameCore::Instance().ProcessManager.FieldIsStable();
        });
        if (frames >= 60) throw Error(fmt::format("The first move was possible after {} frames", frames));
        ++plays;
    }
    void ComeBack() {
        const int frames =
            FramesUntil("the editor", [&] { return game->fsm.Get<LevelEditorState>() && UiManager::GetUI<LevelEditorUI>(); });
        if (frames >= 30) throw Error(fmt::format("The editor came back only after {} frames", frames));
        Frames(0.05f);
    }
    void Win() {
        Play();
        Show("test-play");
        Tap("ToggleGlobalCheats");
        Tap("WinLevel");
        ComeBack();
    }
    void Lose() {
        Play();
        Tap("ToggleGlobalCheats");
        Tap("LeftOneTurn");
        PlayBoard(true);
        auto& outOfMoves = Wait<PreDefeatPopup>();
        Show("out-of-moves");
        Tap(*outOfMoves.closeBtn);
        SeeFilm();
        Frames(0.5f);
        ComeBack();
    }
    void Exit() {
        Play();
        BackToEditor();
    }
    void PlayAnother(const char* way, int number) { // during a test play, goes on to the next or previous level of the list
        Tap("ToggleGlobalCheats");
        Tap(std::string("Match3CheatUi/") + way);
        Wait(fmt::format("level {}", number),
             [&] { return GameCore::IsMatch3() && GameCore::Instance().LevelStructure.LevelId == number; });
        Frames(0.5f);
    }
    void BackToEditor() {
        Tap("settingsPanel/toggle");
        Frames(0.4f);
        Tap("settingsPanel/exit");
        ComeBack();
    }
    void Save(const std::string& says) {
        Tap("_serverSaveBtn");
        WaitFor(says);
        ++saved;
    }
    void WaitFor(const std::string& message) {
        Wait(
            message,
            [&] {
                auto* panel = World::FindFirst<MessagePanel>();
                return (panel && panel->Said().contains(message)) || World::FindFirst<LevelEditorUI>()->heading->Text().contains(message);
            },
            10);
        Frames(0.05f);
    }

    // ---- the level server
    static std::string Server() { return GameSettings::Get().levelServer; }
    static bool HasServer() { return !Server().empty(); }
    static std::string SavedMessage() { return HasServer() ? "Level saved to draft" : "Level 48 is saved"; }
    void Tell(const std::string& path, const std::string& body) { // tells the test server how to reply next
        bool isTold = false;
        Owner asking;
        asking.Start([](std::string url, std::string body, bool& isTold) -> Task<> {
            co_await Web::Instance().Send({.method = "POST", .url = url, .body = body});
            isTold = true;
        }(Server() + path, body, isTold));
        Wait("the test server", [&] { return isTold; });
    }
    // Saves a level to a server that fails in many ways.
    void SaveWithTroubles() {
        Tap("_serverSaveBtn");
        Write("Login", "designer");
        Write("Password", "wrong");
        Tap("loginBtn");
        Wait("the result of the login", [&] { return World::Find("errorText") || World::FindFirst<ServerLoginPanel>(); });
        Wait("the message about the wrong password", [&] { return ErrorText().contains("wrong login or password"); }, 10);
        Show("wrong-password");
        Tell("/test/next", R"({"path": "/auth", "status": 502, "body": "<html>\n<head>\n<title>\n502\n</title>\n</head>\n</html>"})");
        Tap("loginBtn");
        Wait("the gateway's error page", [&] { return ErrorText().contains("</html>"); }, 10);
        if (ErrorLabel()->Overflows()) throw Error("The server's error page is larger than its place in the login form");
        panels += 2; // the login panel, and the message panel, which opens now
        Write("Password", "designer");
        Tap("loginBtn");
        WaitFor("Set level group"); // a new level has no group yet; the groups have arrived with the login
        Tap("_mainParamsBtn");
        Wait("the groups", [] { return LECore::Instance().Settings().GroupId == 1; }, 5);
        Tell("/test/logout", "{}"); // simulates an expired login, which the designer doesn't notice
        Save("Level saved to draft");
        Tell("/test/next", R"({"path": "/level", "status": 403})");
        Tap("_serverSaveBtn");
        WaitFor("not now");
        Tell("/test/next", R"({"path": "/level", "cut": true})");
        Tap("_serverSaveBtn");
        WaitFor("Cannot connect to the level server");
        Tell("/test/next", R"({"path": "/picture", "cut": true})");
    }
    static Label* ErrorLabel() {
        if (auto* panel = World::FindFirst<ServerLoginPanel>())
            for (auto* label : panel->object->GetAllInChildren<Label>())
                if (label->Name() == "errorText") return label;
        return nullptr;
    }
    static std::string ErrorText() {
        const Label* label = ErrorLabel();
        return label ? label->Text() : "";
    }
    bool HasPaw() const { return LECore::Instance().drawing.Grid.At(paw).Modifiers.size() == 1; }

    Point paw; // the cell of level 48 to which the designer moves a paw
    int panels = 0, plays = 0, saved = 0;
};

// Returns everything that was drawn or typed, as text. After a kill, the next start must show it.
static std::string Drawn(ScriptedPlayer&) {
    const LevelDrawing& drawing = LECore::Instance().drawing;
    std::string all = fmt::format("{} moves", drawing.Settings.MovesCount);
    for (auto& goal : drawing.Settings.LevelTasksData)
        for (auto& [key, value] : goal.Parameters) all += fmt::format(", {} {}", key, value);
    LEGrid::ForEach([&](Point p) {
        const LECell& cell = drawing.Grid.At(p);
        if (cell.Type) all += fmt::format(", {}{} at {},{}", cell.Type->Type, cell.Type->Level, p.X, p.Y);
        if (!cell.Exists) all += fmt::format(", a hole at {},{}", p.X, p.Y);
    });
    return all;
}

// The game is killed while the designer draws, types and plays. After the next start, every change that was already visible must
// still be there.
static void DrawForKills(ScriptedPlayer& player) {
    Designer she(player);
    she.onStep = player.onStep;
    she.WaitForEditor();
    she.Tap("_stone");
    she.AllOrNothing("a crate", [&] { she.ClickAt({5, 4}); });
    she.AllOrNothing("another level of it", [&] { she.ClickAt({5, 4}); });
    she.AllOrNothing("undo", [&] { she.Tap("historyBack"); });
    she.Tap("_levelTaskSettingsBtn");
    she.Tap("amount/input");
    she.Press("End");
    she.AllOrNothing("a digit", [&] { she.Type("7"); });
    she.Tap("_levelTaskSettingsBtn"); // closes the panel
    she.Tap("_cell");
    she.AllOrNothing("a hole, and a test play", [&] {
        she.ClickAt({3, 3});
        she.Play();
        she.Frames(0.3f);
    });
}

static void TryAllTools(Designer& she) {
    for (int i = 0; auto& tool : LETools()) {
        she.Click(tool.control, {i % 11, i / 11 * 2 % 9}); // rows 0, 2, 4, 6, 8, and then 1, 3 …
        ++i;
    }
    she.Frames(0.05f);
    she.Show("all-tools");
    const LEGrid drawn = LECore::Instance().drawing.Grid;
    for (size_t i = 0; i < LETools().size(); ++i) she.Tap("historyBack");
    if (!(LECore::Instance().drawing.Grid == LevelDrawing::New().Grid)) throw Error("Undo doesn't lead back to the empty board");
    for (size_t i = 0; i < LETools().size(); ++i) she.Tap("historyForward");
    if (!(LECore::Instance().drawing.Grid == drawn)) throw Error("Redo doesn't bring the drawing back");
    Pointer::Press("Left Ctrl");
    she.Hold("z");
    if (!(LECore::Instance().drawing.Grid == LevelDrawing::New().Grid)) throw Error("Ctrl Z, held down, doesn't undo everything");
    she.Hold("y");
    if (!(LECore::Instance().drawing.Grid == drawn)) throw Error("Ctrl Y, held down, doesn't redo everything");
    Pointer::Release("Left Ctrl");
    she.Tap("_localSaveBtn");
    she.WaitFor("this one is 0"); // a warning: the list of copies leaves out levels without a number
}

static void ChangeSettings(Designer& she) {
    she.Open("_levelTaskSettingsBtn");
    she.Choose("rows/type", "REMOVE_ICE");
    she.Tap("Add a goal");
    she.Write("amount", "900"); // so many that the level can't be won by chance
    she.Open("_chipTypeSpawnBalanceBtn");
    she.Write("GREEN weight", "");
    she.PressWithControl("s");
    she.WaitFor("GREEN weight: \"\" is no number");
    she.Tap("_chipTypeSpawnBalanceBtn");
    she.Write("GREEN weight", "");
    she.Press("Tab"); // the weight that was deleted is back, and the next one is selected
    she.Type("80");
    auto weight = [](size_t row) { return LECore::Instance().Settings().ChipTypeSpawnBalance[row].Val1; };
    if (weight(1) != 100 || weight(2) != 80) throw Error(fmt::format("GREEN has the weight {}, BLUE {}", weight(1), weight(2)));
    she.Write("COGWHEEL weight", "0.5");
    she.Open("_chipModifiersSpawnBalanceBtn");
    she.Write("ICE most", "2");
    she.Open("surprizeChipSettings");
    she.Write("BOMB weight", "1");
    she.Open("_mainParamsBtn");
    she.Write("number", "2100");
    she.Choose("hardness", "HARD");
    she.Write("number", "");
    if (LECore::Instance().Number() != 2100) throw Error("The rest of a half-deleted level number was taken as the number");
    she.Tap("Holes stop falling pieces");
    she.Tap(*World::FindFirst<LevelEditorUI>()->object->Find("column/moves")->GetInChildren<TextInput>());
    she.Press("End");
    she.Type("1");
    if (World::FindFirst<LevelMainParamsPanel>()->rows->object->Find("LERow/moves")->GetInChildren<TextInput>()->Value() != "331")
        throw Error("Two fields on the same screen show different numbers of moves");
    for (int i = 0; i < 3; ++i) she.Press("Backspace");
    if (LECore::Instance().Settings().MovesCount != 33) throw Error("The rest of a half-deleted number of moves was taken as the number");
    she.Write("moves", "19");
    she.Show("moves");
}

static void SaveOverAnotherLevel(Designer& she) {
    she.Open("_serverSaveBtn"); // the editor asks before it replaces another level with this number
    she.Tap("newLvl");          // must close the question: "Replace it" would now save the new level
    if (World::FindFirst<MessagePanel>()) throw Error("The editor still asks about a level that is no longer open");
    she.Tap("historyBack");
    she.Tap("_serverSaveBtn");
    she.Tap("_messagePanel/btn");
    she.WaitFor("Level 2100 is saved, but it isn't finished:\n");
    ++she.saved;
    she.PressWithControl("s");
    if (!World::FindFirst<MessagePanel>()) throw Error("Saving again hides what is wrong with the level");
    she.Write("moves", "0");
    she.PressWithControl("s");
    she.WaitFor("Moves: write a number from 1 to 999");
    for (const char* field : {"moves", "version"}) {
        for (const char* number : {"25", ""}) { // an empty field doesn't change the saved number
            she.Write(field, number);
            she.PressWithControl("s");
        }
        she.Press("Escape");       // restores the saved number, not the one before
        she.Tap("_mainParamsBtn"); // opens the panel, which shows the saved number
    }
    she.Tap("_serverSaveBtn");
}

static void PlayWhileSaving(Designer& she) {
    she.Tap("_messagePanel/closeBtn");
    she.Click("_jam", {11, 1});
    she.Tap("_authBtn");
    she.Tap("Logout");
    she.Tap("_serverSaveBtn");
    she.Write("Login", "designer");
    she.Write("Password", "designer");
    she.Tell("/test/next", R"({"path": "/level", "late": 0.2})");
    she.Tap("loginBtn");
    she.WaitFor("Saving...");
    she.Exit();
    she.Wait("the draft", [] { return LECore::Instance().IsSaved(); }, 20);
}

// During a test play, the designer goes on to other levels, although the list of levels was never opened.
static void PlayOtherLevels(Designer& she) {
    she.Play();
    she.PlayAnother("back", 2099);
    she.PlayAnother("forward", 2100);
    she.BackToEditor();
}

// Files that aren't valid copies cause an error message, and the open level stays.
static void OpenBrokenCopies(Designer& she) {
    LevelStructure wide = LevelDrawing::CreateDefaultLevelStructure();
    wide.FieldValues.resize(14, wide.FieldValues[0]);
    wide.TypePattern.resize(14, wide.TypePattern[0]);
    wide.ModifierPattern.resize(14, wide.ModifierPattern[0]);
    const std::string copies = Files::DataFolder() + "/Match3Levels/", whole = Files::ReadOrFail(copies + "2100.bytes");
    AtomicWrite(copies + "7.bytes", whole.substr(0, whole.size() / 2));
    AtomicWrite(copies + "8.bytes", JsonHelper::SerializeToString(wide));
    she.Open("_localOpenBtn");
    she.Tap("rows/7");
    she.WaitFor("7.bytes can't be opened");
    she.Tap("_localOpenBtn");
    she.Tap("rows/8");
    she.WaitFor("8.bytes can't be opened.\nthe board is 14 x 9");
    if (LECore::Instance().Number() != 2100) throw Error("A broken copy has replaced the open level");
    she.Show("broken-copy");
}

static void LogInAgain(Designer& she) {
    she.Open("_authBtn");
    she.Tap("Logout");
    she.Tap("_serverOpenBtn"); // asks her to log in; without a server, every password is accepted
    she.Write("Login", "designer");
    she.Write("Password", "designer");
    if (!LECore::Instance().IsSaved()) throw Error("Logging in counts as a change of the level");
    if (!Designer::HasServer()) {
        she.Show("login");
        ++she.panels;
    }
    she.Tap("loginBtn");
    she.Wait("the browser", [] { return World::FindFirst<ServerOpenLevelPanel>(); }, 5);
}

// The designer searches the list of levels for number 48, and opens that level.
static void OpenFromServer(Designer& she) {
    ++she.panels;
    she.Frames(0.05f);
    she.Show("browser");
    if (Designer::HasServer()) she.Choose("stageStaffDropdown", "production"); // at first the browser shows only her own drafts
    she.Tap("filter");
    she.Type("48");
    she.Frames(0.5f);
    she.Show("found");
    // An unreadable reply, or one without a board, must not replace the open level.
    if (Designer::HasServer())
        for (auto& [answer, says] : {std::pair{"half an ans", "The level server's answer can't be read"},
                                     std::pair{R"({\"level\":{\"bundleEvent\":1,\"data\":\"{}\"}})", "Level 48 can't be opened"}}) {
            she.Tell("/test/next", fmt::format(R"({{"path": "/level", "body": "{}"}})", answer));
            she.Tap("rows/48");
            she.WaitFor(says);
            if (LECore::Instance().Number() != 2100) throw Error("A broken reply has replaced the open level");
            she.Tap("_serverOpenBtn");
            she.Frames(0.5f);
        }
    she.Tap("rows/48");
    she.Wait("level 48", [] {
        const auto& message = *World::FindFirst<MessagePanel>(true);
        if (message.IsShowed() && !message.Said().contains("Loading")) throw Error("The editor says: " + message.Said());
        return LECore::Instance().Number() == 48;
    });
    she.Frames(0.05f);
}

static void MovePaw(Designer& she) {
    if (!Designer::HasServer()) {
        she.Tap("_localOpenBtn");
        she.Tap("_localSaveBtn");
        if (!World::FindFirst<OpenPanel>()->rows->object->Find("LERow/48")) throw Error("The list of copies lacks the new one");
        she.Tap("_openPanel/closeBtn");
    }
    she.paw = LECore::Instance().drawing.corner + Point(4, 2);
    const Point left = she.paw - Point(1, 0);
    she.Click("_foxMoveModifier", left);
    she.Click("_normalRed", left);
    she.Click("_foxMoveModifier", she.paw);
    she.body->Move(Match3Utils::GridToScreen(LECore::Instance().drawing.corner)); // a hole, in which turf could be left over
    she.body->Frame();
    const std::string foot = World::FindFirst<LevelEditorUI>()->foot->Text();
    if (!foot.starts_with("row 1, cell 1")) throw Error("The editor doesn't name the board's first cell: " + foot);
    she.Save(Designer::SavedMessage());
    she.Show("paw-moved");
}

// By mistake, the designer saves the older version over the new one.
static void ReplaceByMistake(Designer& she) {
    auto openOlder = [&] {
        she.Tap(Designer::HasServer() ? "_serverOpenBtn" : "_localOpenBtn");
        she.Frames(0.5f);
        she.Tap("rows/48");
        she.Wait("the older version", [&] { return LECore::Instance().Number() == 48 && !she.HasPaw(); }, 5);
        she.Frames(0.5f);
    };
    openOlder();
    she.Show("older-one");
    // If she begins a new level before the server has replied, the editor must not ask about the old level: the button
    // "Replace it" would save the new one.
    if (Designer::HasServer()) {
        she.Tell("/test/next", R"({"path": "/level", "late": 0.5})");
        she.Tap("_serverSaveBtn");
        she.Tap("newLvl");
        she.WaitFor("Save yours again");
        openOlder();
    }
    she.Tap("_serverSaveBtn");
    she.WaitFor("There is another");
    she.Show("asks");
    she.Tap("_messagePanel/btn");
    she.WaitFor(Designer::SavedMessage());
    she.Tap("historyBack");
    she.Frames(0.05f);
    she.Show("undone");
    if (!she.HasPaw()) throw Error("Undo doesn't bring back the level that was replaced");
    she.Tap("_serverSaveBtn");
    she.WaitFor(Designer::SavedMessage());
}

static void CheckRestart(Designer& she) {
    she.StartAgain();
    she.WaitForEditor();
    if (!Designer::HasServer()) {
        const LevelStructure first = LevelText::Parse(CampaignText::Read(2100), "2100.level").record;
        if (first.MovesCount != 25 || first.Version != 25 || first.HardnessType != LevelHardnessType::HARD)
            throw Error("After a restart, level 2100 isn't as it was saved");
        if (!LECore::Instance().IsSaved()) throw Error("After a restart, level 48 counts as unsaved");
    }
    if (LECore::Instance().Number() != 48) throw Error("After a restart, level 48 isn't open");
    if (!she.HasPaw()) throw Error("After a restart, the paw isn't where it was drawn");
}

// A level designer's day, using only pointer and keys.
static std::string Play(ScriptedPlayer& player) {
    const CampaignCopy copy(Files::DataFolder());
    Designer she(player);
    she.WaitForEditor();
    she.Show("new");
    TryAllTools(she);
    ChangeSettings(she);

    auto playerNow = [&] { return JsonHelper::SerializeToString(PlayerPatchManager::GetPlayerForPatchDto(she.game->playerProxy.Get())); };
    const std::string before = playerNow();
    she.Win();
    she.Show("won");
    she.Lose();
    if (Designer::HasServer()) she.SaveWithTroubles();
    else SaveOverAnotherLevel(she);
    she.Show("saved");
    if (Designer::HasServer()) PlayWhileSaving(she);
    else PlayOtherLevels(she);
    she.Show("results");
    if (playerNow() != before) throw Error("Test plays have changed the player");

    she.Tap("_localSaveBtn");
    she.Frames(0.05f);
    OpenBrokenCopies(she);
    LogInAgain(she);
    OpenFromServer(she);
    MovePaw(she);
    ReplaceByMistake(she);
    CheckRestart(she);
    const std::string all = fmt::format("{} panels, {} test plays, {} levels saved", she.panels, she.plays, she.saved);

    she.Tap("forward"); // her first request to the server since the restart
    she.Wait("the next level", [] { return LECore::Instance().Number() == 49; }, 5);
    she.Frames(0.05f);
    if (auto* message = World::FindFirst<MessagePanel>())
        throw Error("The next level is open, but an old message is still there: " + message->Said());

    // If she goes on to the list's next level during a test play, the editor opens that level afterwards.
    she.Play();
    she.PlayAnother("forward", 148);
    she.BackToEditor();
    if (LECore::Instance().Number() != 148) throw Error("The editor doesn't return to the level that was played last");
    return all;
}

static const Way designer({.editor = 0,
                           .ends = "10 panels, 3 test plays, 2 levels saved",
                           .play = Play,
                           .playForKills = DrawForKills,
                           .comeBack = [](ScriptedPlayer& player) { Designer(player).WaitForEditor(); },
                           .look = Drawn});
