#pragma once
#include "leveleditor/LECore.h"
#include "leveleditor/ServerPanels.h"

// The editor's screen: commands, the palette, and panels that cover it. It stores nothing of the level itself.
class LevelEditorUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"LevelEditorUI"};
    Ref<RectTransform> palette;
    Ref<Label> heading, foot;
    Ref<TaskListPanel> levelTaskSettingsPanel;
    Ref<ChipTypeSpawnBalancePanel> chipTypeSpawnBalancePanel;
    Ref<ChipModifierSpawnBalancePanel> chipModifierSpawnBalancePanel;
    Ref<LevelMainParamsPanel> mainParamsPanel;
    Ref<SurprizeChipSpawnBallancePanel> surprizeChipSettingsPanel;
    Ref<OpenPanel> openPanel;
    Ref<MessagePanel> messagePanel;
    Ref<ServerAuthInfoPanel> serverAuthInfoPanel;
    Ref<ServerLoginPanel> serverLoginPanel;
    Ref<ServerOpenLevelPanel> serverOpenLevelPanel;
    FIELDS(palette, heading, foot, ("_levelTaskSettingsPanel", levelTaskSettingsPanel),
           ("_chipTypeSpawnBalancePanel", chipTypeSpawnBalancePanel), ("_chipModifierSpawnBalancePanel", chipModifierSpawnBalancePanel),
           ("_mainParamsPanel", mainParamsPanel), surprizeChipSettingsPanel, ("_openPanel", openPanel), ("_messagePanel", messagePanel),
           ("_serverAuthInfoPanel", serverAuthInfoPanel), ("_serverLoginPanel", serverLoginPanel),
           ("_serverOpenLevelPanel", serverOpenLevelPanel))

    void Initialize(LECore& newCore, LevelServerCtl& newCtl);
    void OnUpdate() override;
    void OnGui() override; // lists the test plays

private:
    UniversalButton& Control(const std::string& name) const;
    void AddPalette();
    void AddCommands();
    void AddPanels();
    void ShowPanel(LEPanel& panel);
    bool TogglePanel(LEPanel& panel);
    void CloseAllPanels();
    void ShowValues(); // call when another level is shown, or after undo and redo
    void ShowMoves();
    void Try(const std::string& what, const std::function<void()>& action); // shows an error if `action` throws
    // Throws if a field contains no number, because then the level's value isn't the one that the designer sees.
    void CheckFields();
    void CheckNumbers(); // throws if a number is too small or too large for the campaign
    void Play();
    void SaveText();
    void Save(const std::string& trouble, const std::function<std::string()>& findReplaced, const std::function<void()>& save);
    void UseKeys();
    std::string Heading() const;
    std::string ToolUnderPointer() const;
    std::string CellUnderPointer() const; // "row 3, cell 4  ·  ", as in messages about the level; empty beside the board

    void UpdateAuthBtn();
    void Note(const std::string& text); // shows a success message above the board, without opening a panel
    std::string note, lastSaved;        // lastSaved: the message about the latest save
    double noteEnds = 0;

    LECore* core = nullptr;
    LevelServerCtl* levelServerCtl = nullptr;
    std::vector<LEPanel*> togglePanels, closeAll;
    Ref<TextInput> moves;
    int movesBefore = 0; // the value before typing; used while the field is empty
    bool statsExpanded = false;
    Vec2 scrollPos;
};
