#include "engine/Files.h"
#include "leveleditor/LevelEditorUI.h"
#include "match3/board/LevelText.h"
#include "match3/screens/Match3Utils.h"
#include "tests/CampaignCopy.h"
#include "tests/Way.h"

// Somebody who draws levels.
struct Designer : ScriptedPlayer {
    explicit Designer(const ScriptedPlayer& player) : ScriptedPlayer(player) {}

    // ---- drawing
    void ClickAt(Point cell, int button = 0) {
        const Vec2 place = Match3Utils::GridToScreen(cell);
        Pointer::Down(place, 0, button);
        Engine::Frame(frame);
        Pointer::Up(place, 0, button);
        Engine::Frame(frame);
    }
    void Click(const char* tool, Point cell, int times = 1) {
        Tap(tool);
        for (int i = 0; i < times; ++i) ClickAt(cell);
    }
    void Write(const std::string& field, const std::string& text) {         // in place of what stands there
        Tap(field + "/input");
        Press("End");
        for (int i = 0; i < 12; ++i) Press("Backspace");
        Type(text);
    }
    void Choose(const std::string& dropdown, const std::string& option) {
        Tap(dropdown);
        Tap("items/" + option);
    }
    void Open(const char* button) {                     // a panel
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
            if (frames > 1200) throw Error("It never came: " + what);
            Engine::Frame(frame);
        }
        return frames;
    }
    void Play() {
        Tap("_playBtn");
        const int frames = FramesUntil("the first move", [&] {
            return game->fsm.Get<Match3State>() && GameCore::Instance().InputManager.IsInputAllowed() && GameCore::Instance().ProcessManager.FieldIsStable();
        });
        if (frames >= 60) throw Error(fmt::format("The first move was possible after {} frames", frames));
        ++plays;
    }
    void ComeBack() {
        const int frames = FramesUntil("the editor", [&] { return game->fsm.Get<LevelEditorState>() && UiManager::GetUI<LevelEditorUI>(); });
        if (frames >= 30) throw Error(fmt::format("The way back took {} frames", frames));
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
        Tap(*Wait<PreDefeatPopup>().closeBtn);
        Frames(0.5f);
        ComeBack();
    }
    void Exit() {
        Play();
        Tap("settingsPanel/toggle");
        Frames(0.4f);
        Tap("settingsPanel/exit");
        ComeBack();
    }
    void Save() {
        Tap("_serverSaveBtn");
        Frames(0.05f);
        ++saved;
    }
    int panels = 0, plays = 0, saved = 0;
};

// A level designer's day, with nothing but pointer and keys.
static const Way designer({.editor = 0, .ends = "55 tools, 7 panels, 3 test plays, 1 levels saved", .play = [](ScriptedPlayer& player) {
    const CampaignCopy copy(Files::DataFolder());
    Designer she(player);
    she.WaitForEditor();
    she.Show("new");

    int tools = 0;
    for (auto& tool : LETools()) {
        she.Click(tool.control, {tools % 11, tools / 11 * 2});
        ++tools;
    }
    she.Frames(0.05f);
    she.Show("all-tools");
    const LEGrid drawn = LECore::Instance().drawing.Grid;
    for (int i = 0; i < 60; ++i) she.Tap("historyBack");
    if (!(LECore::Instance().drawing.Grid == LevelDrawing::New().Grid)) throw Error("Undo doesn't lead back to the empty board");
    for (int i = 0; i < 60; ++i) she.Tap("historyForward");
    if (!(LECore::Instance().drawing.Grid == drawn)) throw Error("Redo doesn't bring the drawing back");

    she.Open("_levelTaskSettingsBtn");
    she.Choose("rows/type", "REMOVE_ICE");
    she.Tap("Add a goal");
    she.Write("amount", "12");
    she.Open("_chipTypeSpawnBalanceBtn");
    she.Write("COGWHEEL weight", "0.5");
    she.Open("_chipModifiersSpawnBalanceBtn");
    she.Write("ICE most", "2");
    she.Open("surprizeChipSettings");
    she.Write("BOMB weight", "1");
    she.Open("_mainParamsBtn");
    she.Write("number", "2100");
    she.Choose("hardness", "HARD");
    she.Tap("Holes stop what falls");
    she.Write("moves", "19");
    she.Show("moves");

    she.Win();
    she.Show("won");
    she.Lose();
    she.Exit();
    she.Show("results");
    she.Open("_serverSaveBtn");                         // another level has that number
    she.Tap("_messagePanel/btn");
    she.Frames(0.05f);
    she.Show("saved");
    ++she.saved;
    she.Tap("_localSaveBtn");
    she.Frames(0.05f);
    she.Open("_localOpenBtn");
    const LevelStructure stored = LevelText::Parse(CampaignText::Read(2100), "2100.level").record;
    if (stored.MovesCount != 19 || stored.HardnessType != LevelHardnessType::HARD) throw Error("The settings are not in the text");
    return fmt::format("{} tools, {} panels, {} test plays, {} levels saved", tools, she.panels, she.plays, she.saved);
}});
