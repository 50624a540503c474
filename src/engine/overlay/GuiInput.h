#pragma once
#include "engine/overlay/Gui.h"
#include "engine/ui/TextEdit.h"

// The input of pointer and keys for the developers' controls. A tap presses the control that the last pass has drawn at this
// place, because that is what the player has seen.
namespace GuiInput {

void Begin();                                           // starts a pass; each handles at most one tap or letter, so that none is lost
void End(std::vector<Gui::Control> seen);
void LetGo();                                           // releases the pressed control, and takes the focus from the field
const std::vector<Gui::Control>& Seen();                // the controls of the last pass

bool IsOver(uint64_t id);                               // whether the mouse is over the control, and nothing is pressed
bool IsPressed(uint64_t id);
bool TakeClick(uint64_t id);                            // whether the control was tapped; true only once
bool TookClick();                                       // whether any control was tapped in this pass
Vec2 Mouse();                                           // position of the mouse, in the game's pixels
Vec2 TakeScroll(uint64_t view);                         // how far the wheel or a finger has scrolled since the last call, in pixels

// The one field that has the keyboard focus.
bool HasFocus(uint64_t field);
void SetFocus(uint64_t field);
TextEdit& Edit();
std::optional<PointerInput> TakeTyped();
std::optional<Vec2> Marking();                          // position of the finger that is selecting text in the focused field

}
