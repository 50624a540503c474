#pragma once
#include "ui/screens/UiBase.h"

class GameCore;
class UniversalButton;

// Developers' controls for a level: they put pieces and blockers into the selected cell, change speed, zoom, moves and goals, and
// end the level. When folded, they cover neither the board nor the cards with the goals and the tricks (hammer, pick, hand).
class Match3CheatUi : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Match3CheatUi"};
    Ref<SceneObject> Panel_Mechanics, Panel_GlobalCheats, ToggleMechanics, ToggleGlobalCheats;
    FIELDS(Panel_Mechanics, Panel_GlobalCheats, ToggleMechanics, ToggleGlobalCheats)

    void Initialize(GameCore& core);               // called for each level
    void OnUiEvent(const UIEvent& event) override; // hides the controls when the win screen opens

private:
    UniversalButton& Control(const char* name) const;
    void SetBoardCheats();
    void SetGlobalCheats();
    void SetLevelCheats();
    void HidePanels();
    void BackToEditor();
    GameCore* core = nullptr; // the current level, which outlives these controls
};
