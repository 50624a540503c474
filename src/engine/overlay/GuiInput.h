#pragma once
#include "engine/overlay/Gui.h"

// Passes pointer and keys on to ImGui, and keeps them from the game, where a developers' control or the developer page is.
namespace GuiInput {

void Begin();                                             // starts a pass
void End(std::vector<Gui::Control> seen, uint64_t field); // `field`: the text field that has the focus; 0: none
void LetGo();                                             // forgets all controls and the input for them
const std::vector<Gui::Control>& Seen();                  // the controls of the last pass

}
