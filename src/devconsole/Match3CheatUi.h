#pragma once
#include "ui/screens/UiBase.h"

class GameCore;
class UniversalButton;

// Developers' controls over a level: pieces and blockers for the selected cell, speed, zoom, moves and goals, the end. Folded it
// leaves board, cards and tricks free.
class Match3CheatUi : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Match3CheatUi"};
    Ref<SceneObject> Panel_Mechanics, Panel_GlobalCheats, ToggleMechanics, ToggleGlobalCheats;
    FIELDS(Panel_Mechanics, Panel_GlobalCheats, ToggleMechanics, ToggleGlobalCheats)

    void Initialize(GameCore& core);                    // for each level anew
    void OnUiEvent(const UIEvent& event) override;      // a win covers the board

private:
    UniversalButton& Control(const char* name) const;
    void SetBoardCheats();
    void SetGlobalCheats();
    void SetLevelCheats();
    void HidePanels();
    void BackToEditor();
    GameCore* core = nullptr;                           // closed before it ends
};
