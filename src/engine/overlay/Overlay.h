#pragma once

union SDL_Event;

// One page for developers over the running game: how fast it is, how much lives, the tree of objects and the fields of the
// one that is chosen. F1 opens and closes it.
namespace Overlay {

bool Hear(const SDL_Event& event);              // true: it is meant for the overlay, the game shall not see it
void Draw();                                    // over what has just been drawn into the window

}
