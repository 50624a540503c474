#pragma once
#include "leveleditor/LECore.h"
#include "leveleditor/ServerPanels.h"

// The editor's screen: commands, the palette, and panels that cover it. It keeps nothing itself.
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
    void OnGui() override;                              // the test plays

private:
    UniversalButton& Control(const std::string& name) const;
    void AddPalette();
    void AddCommands();
    void AddPanels();
    void ShowPanel(LEPanel& panel);
    bool TogglePanel(LEPanel& panel);
    void CloseAllPanels();
    void ShowValues();                                  // after another level, or a step
    void ShowMoves();
    void Try(const std::string& what, const std::function<void()>& action);        // tells why it can't be done
    void CheckFields();                                 // throws when one holds no number: what is stored isn't what was meant
    void Play();
    void SaveText();
    void Save(const std::string& trouble, const std::function<std::string()>& findReplaced, const std::function<void()>& save);
    void UseKeys();
    std::string Heading() const;
    std::string ToolUnderPointer() const;

    void UpdateAuthBtn();
    void Note(const std::string& text);                 // above the board, for a moment: what went well is in nobody's way
    std::string note;
    double noteEnds = 0;

    LECore* core = nullptr;
    LevelServerCtl* levelServerCtl = nullptr;
    std::vector<LEPanel*> togglePanels, closeAll;
    Ref<TextInput> moves;
    int movesBefore = 0;                                // somebody began to type: what an emptied field leaves
    bool statsExpanded = false;
    Vec2 scrollPos;
};
