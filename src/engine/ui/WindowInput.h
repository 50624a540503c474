#pragma once
#include <string>

union SDL_Event;

// Tells the pointer and the keys what the window has heard.
void HearWindow(const SDL_Event& event);

// "Escape", "c", "1". Ctrl+C is the same key on a Russian keyboard: what writes no Latin letter is called by its place.
std::string KeyName(int sign, int place);
