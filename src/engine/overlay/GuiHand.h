#pragma once
#include "engine/overlay/Gui.h"
#include "engine/ui/TextEdit.h"

// What pointer and keys do to the developers' controls. It meets them where the last pass has drawn them: what the finger
// presses is what the eye has seen.
namespace GuiHand {

void Begin();                                           // of a pass: one tap and one letter each, so that none gets lost
void End(std::vector<Gui::Control> seen);
void LetGo();                                           // nothing is pressed, nobody types
const std::vector<Gui::Control>& Seen();                // by the last pass

bool IsOver(uint64_t id);                               // the mouse, and nothing is pressed
bool IsPressed(uint64_t id);
bool TakeClick(uint64_t id);                            // it was tapped: answered once
bool TookClick();                                       // some control was tapped in this pass
Vec2 Mouse();                                           // in the game's pixels
Vec2 TakeScroll(uint64_t view);                         // in the game's pixels: by wheel or finger

// The one field that has the keys.
bool HasKeys(uint64_t field);
void GiveKeys(uint64_t field);
TextEdit& Edit();
std::optional<PointerInput> TakeTyped();
std::optional<Vec2> Marking();                          // where a finger that began in this field marks letters

}
