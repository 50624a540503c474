#pragma once

union SDL_Event;

// Tells the pointer and the keys what the window has heard.
void HearWindow(const SDL_Event& event);
