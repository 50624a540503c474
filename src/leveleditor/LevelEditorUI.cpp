#include "leveleditor/LevelEditorUI.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/files/Files.h"
#include "engine/overlay/Gui.h"
#include "foundation/Platform.h"
#include "foundation/text/TextParser.h"
#include "level/view/Match3Utils.h"
#include "leveleditor/LocalLevels.h"
#include "match3/levelfiles/LevelPackTools.h"
#include "match3/levelfiles/LevelText.h"
#include "ui/App.h"
#include "ui/services/Flow.h"

UniversalButton& LevelEditorUI::Control(const std::string& name) const {
    for (auto* button : object->GetAllInChildren<UniversalButton>(true))
        if (button->Name() == name) return *button;
    throw InvalidOperationError("The level editor has no control " + name);
}

void LevelEditorUI::Initialize(LECore& newCore, LevelServerCtl& newCtl) {
    core = &newCore;
    levelServerCtl = &newCtl;
    AddPalette();
    AddPanels();
    AddCommands();
    core->onOpened.Add(this, [this] { ShowValues(); });
    ShowValues();
    levelServerCtl->OnScreen();
    if (const std::string trouble = core->TakeTrouble(); !trouble.empty()) messagePanel->ShowError(trouble);
}

// ---- the palette

void LevelEditorUI::AddPalette() {
    constexpr float step = 67;
    constexpr int columns = 9;
    float y = 0;
    for (ToolGroup group : EnumValues<ToolGroup>()) {
        auto& caption = Templates::Load("LEText").Copy(palette.get()).Need<Label>();
        caption.SetText(EnumName(group));
        auto* place = &caption.GetRectTransform();
        place->SetAnchors({0, 1}, {0, 1});
        place->SetPivot({0, 1});
        place->SetSize({300, 25});
        place->SetAnchoredPosition({14, y});
        caption.SetSize(19);
        y -= 26;
        int count = 0;
        for (auto& tool : LETools()) {
            if (tool.group != group) continue;
            SceneObject& copy = Templates::Load("LETool").Copy(palette.get());
            copy.name = tool.control;
            auto* rect = &copy.GetRectTransform();
            rect->SetAnchors({0, 1}, {0, 1});
            rect->SetPivot({0, 1});
            rect->SetAnchoredPosition({14 + step * static_cast<float>(count % columns), y - step * static_cast<float>(count / columns)});
            auto& button = copy.Need<UniversalButton>();
            button.SetIcon(GetChipIconSpritePath(tool.kind));
            button.onClickEvent.Add(this, [this, &tool](UniversalButton&) {
                if (core->InputManager.State() == &ToolOf("_teleport") && &tool != core->InputManager.State())
                    core->drawing.Grid.RemoveInvalidTeleports();
                core->InputManager.SetState(&tool);
            });
            ++count;
        }
        y -= step * static_cast<float>((count + columns - 1) / columns);
    }
    // Selects the current tool's button last, because each new button deselects all others.
    if (auto* tool = core->InputManager.State()) Control(tool->control).SelectToggle(true, false);
}

std::string LevelEditorUI::ToolUnderPointer() const {
    const auto hits = Pointer::HitsAt(Pointer::Position());
    for (Transform* at = hits.empty() ? nullptr : hits[0]->transform; at; at = at->Parent())
        for (auto& tool : LETools())
            if (at->object->name == tool.control) return at->object->name;
    return "";
}

std::string LevelEditorUI::CellUnderPointer() const {
    const Point cell = Match3Utils::GetGridPosByMousePos();
    const IntRect board = core->drawing.Area();
    if (cell.IsNaN() || !board.Contains(cell)) return "";
    return LevelText::NameOf(cell - Point(board.minX, board.minY)) + "  ·  ";
}

// ---- panels

void LevelEditorUI::AddPanels() {
    togglePanels = {levelTaskSettingsPanel.get(),
                    chipTypeSpawnBalancePanel.get(),
                    chipModifierSpawnBalancePanel.get(),
                    mainParamsPanel.get(),
                    openPanel.get(),
                    messagePanel.get(),
                    serverAuthInfoPanel.get(),
                    serverLoginPanel.get(),
                    serverOpenLevelPanel.get()};
    closeAll = togglePanels;
    closeAll[0] = surprizeChipSettingsPanel.get(); // replaces the goals panel, which CloseAllPanels leaves open
    for (LEPanel* panel : togglePanels) panel->Initialize();
    surprizeChipSettingsPanel->Initialize();
    messagePanel->showPanelFn = levelServerCtl->showPanelFn = [this](LEPanel& panel) { ShowPanel(panel); };
    levelServerCtl->messagePanel = messagePanel.get();
    levelServerCtl->serverLoginPanel = serverLoginPanel.get();
    levelServerCtl->serverOpenLevelPanel = serverOpenLevelPanel.get();
    mainParamsPanel->ctl = levelServerCtl;
    openPanel->onOpen = [this](const std::string& file) {
        Try(file.substr(file.rfind('/') + 1) + " can't be opened", [&] {
            core->OpenLevel(LocalLevels::Read(file), "copy");
            openPanel->HideIfNeed();
        });
    };
    auto opens = [this](const char* button, LEPanel& panel) { Control(button).SetCallback([this, &panel] { TogglePanel(panel); }); };
    opens("_levelTaskSettingsBtn", *levelTaskSettingsPanel);
    opens("_chipTypeSpawnBalanceBtn", *chipTypeSpawnBalancePanel);
    opens("_chipModifiersSpawnBalanceBtn", *chipModifierSpawnBalancePanel);
    opens("_mainParamsBtn", *mainParamsPanel);
    opens("_localOpenBtn", *openPanel);
    opens("_authBtn", *serverAuthInfoPanel);
    Control("surprizeChipSettings").SetCallback([this] {
        const bool wasOpen = surprizeChipSettingsPanel->IsShowed();
        CloseAllPanels();
        if (!wasOpen) surprizeChipSettingsPanel->Show();
    });
}
void LevelEditorUI::CloseAllPanels() {
    for (LEPanel* panel : closeAll) panel->HideIfNeed();
}
void LevelEditorUI::ShowPanel(LEPanel& panel) {
    for (LEPanel* other : togglePanels) other == &panel ? other->ShowIfNeed() : other->HideIfNeed();
}
bool LevelEditorUI::TogglePanel(LEPanel& panel) {
    CloseAllPanels();
    const bool wasOpen = panel.IsShowed();
    for (LEPanel* other : togglePanels) other->HideIfNeed();
    if (!wasOpen) panel.Show();
    return !wasOpen;
}

// ---- commands

void LevelEditorUI::Try(const std::string& what, const std::function<void()>& action) {
    try {
        action();
    } catch (const std::exception& error) {
        noteEnds = 0; // "Level 212 is saved" may still be there
        messagePanel->ShowError(what + ".\n" + error.what());
    }
}
void LevelEditorUI::CheckFields() {
    for (LEPanel* panel : object->GetAllInChildren<LEPanel>(true))
        if (!panel->Fault().empty()) throw Error(panel->Fault());
    // The designer may still be typing in a field. Treats its number as complete: if the designer deletes it later, the field
    // returns to this number.
    ShowMoves();
    for (auto* input : object->GetAllInChildren<TextInput>())
        if (input->IsTyping()) input->Commit();
}

void LevelEditorUI::CheckNumbers() {
    const LevelStructure& level = core->Settings();
    if (level.LevelId < 1) throw Error("Level is empty. Give it a number (\"Level\").");
    if (level.LevelId > AppLevelsMeta::levelNum)
        throw Error(fmt::format("The campaign ends with level {}. A copy may have any number.", AppLevelsMeta::levelNum));
    auto check = [](const char* field, int number, int least, int most) {
        if (number < least || number > most)
            throw Error(fmt::format("{}: write a number from {} to {}, not {}", field, least, most, number));
    };
    check("Moves", level.MovesCount, 1, LevelText::mostMoves);
    check("Level, version", level.Version, 0, INT16_MAX);
    for (auto& goal : level.LevelTasksData)
        if (auto* amount = goal.Parameters.Find("amount"))
            check("Goals, amount", TextParser::Int(*amount).value_or(0), 1, LevelText::mostToCollect);
}

void LevelEditorUI::AddCommands() {
    Control("_playBtn").SetCallback([this] { Play(); });
    Control("historyBack").SetCallback([this] { core->InputHistoryStepBack(); });
    Control("historyForward").SetCallback([this] { core->InputHistoryStepForward(); });
    Control("_serverSaveBtn").SetCallback([this] { SaveText(); });
    Control("newLvl").SetCallback([this] { core->NewLevel(); });
    Control("clear").SetCallback([this] { core->ClearLvl(); });
    Control("_localSaveBtn").SetCallback([this] {
        Save(
            "The copy can't be saved", [this] { return core->CopyReplaces(); },
            [this] {
                core->SaveCopy();
                openPanel->OnOtherValues(); // it lists the copies
                Note(fmt::format("Level {} is copied", core->Number()));
                if (core->Number() == 0)
                    messagePanel->ShowError("\"Copies\" shows levels with a number only, and this one is 0. Give it another (\"Level\").");
            });
    });
    auto& transparent = Control("transparencyToggle");
    transparent.SelectToggle(core->transparency, false);
    transparent.onClickEvent.Add(this, [this](UniversalButton& toggle) { core->transparency = toggle.selected; });
    Control("_exitBtn").SetCallback([this] { app->flow->GoToTown(nullptr); });
    Control("_exitBtn").object->SetActive(!app->platform.isZqEditorOnly);
    Control("_serverOpenBtn").SetCallback([this] { Start(levelServerCtl->Open()); });
    Control("back").SetCallback([this] { Start(levelServerCtl->Step(-1)); });
    Control("forward").SetCallback([this] { Start(levelServerCtl->Step(1)); });
    LevelServerService::Instance().onAuth.Add(this, [this] { UpdateAuthBtn(); });
    UpdateAuthBtn();
    if (ServerOpenLevelPanel::lastOpenedLevel == 0) ServerOpenLevelPanel::lastOpenedLevel = core->Number();
    levelServerCtl->LogGameStatistics(core->gameStats);

    moves = object->Find("column/moves")->GetInChildren<TextInput>();
    moves->kind = TextInput::Kind::whole;
    moves->onChanged.Add(this, [this](const std::string& text) {
        core->Settings().MovesCount = TextParser::Int(text).value_or(movesBefore);
        core->Changed();
        mainParamsPanel->OnOtherValues(); // this panel also shows the moves
    });
}

void LevelEditorUI::UpdateAuthBtn() {
    auto& service = LevelServerService::Instance();
    auto& button = Control("_authBtn");
    button.SetLabel(service.IsAuthorized() ? service.Login() : "unauthorized");
    button.object->GetInChildren<Label>(true)->color = service.IsAuthorized() ? Color(1, 1, 1, 1) : Color(0.4f, 0.4f, 0.4f, 1);
}

void LevelEditorUI::Note(const std::string& text) {
    note = text;
    noteEnds = Clock::Time() + 3;
}

void LevelEditorUI::Play() {
    Try("This level can't be played", [this] {
        CheckFields();
        core->Play();
    });
}
void LevelEditorUI::SaveText() {
    if (!LevelServerService::Instance().IsLocal())
        return Try("This level can't be saved", [this] {
            CheckFields();
            levelServerCtl->Save();
        });
    if (messagePanel->IsShowed()) lastSaved.clear(); // saving closes the panel; it opens again if its message still applies
    Save(
        "This level can't be saved",
        [this] {
            CheckNumbers();
            // Files outside the player's folder are lost when the page is closed.
            if (app->platform.isWebgl && !CampaignText::PathOf(core->Number()).starts_with(Files::DataFolder()))
                throw Error("A web page can't write the campaign. \"Save copy\" keeps the level in this browser.");
            return core->TextReplaces();
        },
        [this] {
            core->SaveText();
            const CampaignLevel level = LevelText::Parse(CampaignText::Read(core->Number()), CampaignText::NameOf(core->Number()));
            const std::string saved =
                fmt::format("Level {} is saved{}", core->Number(), LECore::Unfinished(level.record, !level.lesson.empty()));
            Note(saved.substr(0, saved.find(":\n")));
            // The panel covers the tools, so it opens only if something new is wrong.
            if (std::exchange(lastSaved, saved) != saved && saved.contains(":\n")) messagePanel->ShowError(saved);
        });
}
// Asks for confirmation if something else would be overwritten.
void LevelEditorUI::Save(const std::string& trouble, const std::function<std::string()>& findReplaced, const std::function<void()>& save) {
    Try(trouble, [&] {
        CheckFields();
        auto saveNow = [this, trouble, save] {
            Try(trouble, [&] {
                messagePanel->HideIfNeed();
                save();
            });
        };
        const std::string replaced = findReplaced();
        replaced.empty() ? saveNow() : messagePanel->Ask(replaced, "Replace it", saveNow);
    });
}

// While the level browser covers the board, all keys except Escape are left to it.
void LevelEditorUI::UseKeys() {
    if (Pointer::WasKeyPressed("Escape")) {
        CloseAllPanels();
        levelTaskSettingsPanel->HideIfNeed();
    }
    if (serverOpenLevelPanel->IsShowed()) return;
    const bool isControl = Pointer::IsKeyDown("Left Ctrl") || Pointer::IsKeyDown("Right Ctrl") || Pointer::IsKeyDown("Left GUI") ||
                           Pointer::IsKeyDown("Right GUI");
    if (!isControl) return;
    const bool isShift = Pointer::IsKeyDown("Left Shift") || Pointer::IsKeyDown("Right Shift");
    const char* undoOrRedo = isShift ? "historyForward" : "historyBack";
    const std::pair<const char*, const char*> keys[] = {
        {"z", undoOrRedo}, {"y", "historyForward"}, {"s", "_serverSaveBtn"}, {"p", "_playBtn"}};
    for (auto& [key, button] : keys)
        if (Pointer::WasKeyPressed(key)) return Control(button).Press();
    // A key that is held continues, but undo stops before it would switch to another drawing.
    if (Pointer::WasKeyRepeated("z") && (isShift || !core->UndoSwitchesDrawing())) Control(undoOrRedo).Press();
    if (Pointer::WasKeyRepeated("y")) Control("historyForward").Press();
}

// ---- display

void LevelEditorUI::ShowValues() {
    messagePanel->HideIfNeed(); // its message and the note were about the previous drawing
    noteEnds = 0;
    for (LEPanel* panel : object->GetAllInChildren<LEPanel>(true)) panel->OnOtherValues();
    ShowMoves();
}
void LevelEditorUI::ShowMoves() {
    movesBefore = core->Settings().MovesCount;
    if (TextParser::Int(moves->Value()) != movesBefore) moves->SetValue(std::to_string(movesBefore));
}

// "Level 48, version 1  ·  copy  ·  not saved yet"
std::string LevelEditorUI::Heading() const {
    std::string text = core->Number() > 0 ? fmt::format("Level {}, version {}", core->Number(), core->Settings().Version) : "A new level";
    if (const std::string origin = core->Origin(); !origin.empty()) text += "  ·  " + origin;
    if (!core->IsSaved()) text += "  ·  not saved yet";
    else if (core->UndoSwitchesDrawing()) text += "  ·  undo: another drawing";
    return text;
}
void LevelEditorUI::OnUpdate() {
    if (!core) return;
    UseKeys();
    if (!moves->IsTyping()) ShowMoves();
    heading->SetText(Clock::Time() < noteEnds ? note : Heading());
    const std::string pointed = ToolUnderPointer();
    const LETool* tool = pointed.empty() ? core->InputManager.State() : &ToolOf(pointed);
    if (!tool) return foot->SetText(CellUnderPointer() + "Choose a tool, then draw.");
    foot->SetText(fmt::format("{}{}  ·  left: {}  ·  right: {}{}", CellUnderPointer(), tool->name, tool->action.left, tool->action.right,
                              tool->action.scroll ? "  ·  wheel: colour" : ""));
}

// Shows the result of the last test play, or of all test plays if the list is expanded.
void LevelEditorUI::OnGui() {
    if (!core || serverOpenLevelPanel->IsShowed()) return;
    std::vector<const GameStatsRow*> rows;
    for (auto& row : core->gameStats)
        if (row.result != Match3GameResult::PlayerExit) rows.push_back(&row);
    if (rows.empty()) return;
    const float half = std::floor(Screen::Size().y / 2),
                height = std::min(half, statsExpanded ? 10 + static_cast<float>(rows.size() + 1) * 25 : 30.f);
    Gui::Area area({80, 0, 520, height}, Color(0, 0, 0, 0.5f));
    auto button = [this] {
        if (Gui::Button("stats", {.width = 60})) statsExpanded = !statsExpanded;
    };
    auto cells = [](std::initializer_list<std::string> texts) {
        for (auto& text : texts) Gui::Label(text, {.width = 50});
    };
    auto show = [&](const GameStatsRow& row) {
        const char* result = row.result == Match3GameResult::PlayerWin    ? "win"
                             : row.result == Match3GameResult::PlayerLose ? "lose"
                                                                          : "???";
        std::string time = fmt::format("{:.2f}", row.time);
        for (size_t at = time.size() - 3; at > 3; at -= 3) time.insert(at - 3, ",");
        cells({std::to_string(row.eventId), std::to_string(row.levelNum), result, std::to_string(row.turnsDefined),
               std::to_string(row.turnsMade), std::to_string(row.turnsLeft), std::to_string(row.turnsContinued), time});
    };
    if (!statsExpanded) {
        Gui::Row line;
        show(*rows.back());
        return button();
    }
    {
        Gui::Row header;
        cells({"evtId", "lvlNum", "result", "turns", "tMade", "tLeft", "tCont", "time"});
        button();
    }
    Gui::ScrollView view(scrollPos);
    for (auto* row : rows) {
        Gui::Row line;
        show(*row);
    }
}
