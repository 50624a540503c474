#pragma once
#include "engine/ui/Pointer.h"

// A page on top of the running game: how fast it runs, how many objects and tasks there are, the tree of objects, and the fields of the
// selected one. Developers open and close it with F1.
namespace DeveloperPage {

bool HandleKey(const PointerInput& input); // true: the key was F1
bool Contains(Vec2 point);
void Draw();

}
