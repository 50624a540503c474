#pragma once
#include "engine/ui/Pointer.h"

// One page over the running game: how fast it is, how much lives, the tree of objects and the fields of the one that is
// chosen. For developers F1 opens and closes it.
namespace DeveloperPage {

bool Hear(const PointerInput& input);                   // true: it was meant for the page
bool LiesAt(Vec2 point);
void BeginPass();                                       // hands on what it has heard
void Draw();

}
