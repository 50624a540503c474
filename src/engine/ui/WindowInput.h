#pragma once
#include <string>

union SDL_Event;

// Passes an event of the window on to Pointer.
void HandleWindowEvent(const SDL_Event& event);

// Shows the mouse pointer as a hand while it is over a button, otherwise as an arrow.
void ShowCursor();

// The name of a key: "Escape", "c", "1". A key that types no Latin letter is named after its position on the keyboard, so that
// Ctrl+C is the same key on a Russian keyboard.
std::string KeyName(int sign, int place);
