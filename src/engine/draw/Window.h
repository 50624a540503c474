#pragma once
#include <functional>
#include <string>
#include "engine/Listeners.h"
#include "engine/Math.h"

union SDL_Event;
struct SDL_Renderer;
struct Pixels;

// The window and its renderer. There is one, or none: without a window everything works, and nothing is drawn.
namespace Window {

struct Options {
    std::string title;
    int width = 1920, height = 1080;            // pixels of the device
};
void Open(const Options& options);              // throws when there is no display; see HasDisplay
void OpenForPlayer(const std::string& title);   // as he left it the last time; at first as large as the screen allows
void ShowIcon(const Pixels& icon);              // beside the title, and in the system's list of windows
void Close();
bool IsOpen();
bool IsSeen();                                  // neither minimised nor hidden
bool HasDisplay();                              // a real one: the offscreen driver needs none and shows nothing

// A box of the system itself, for when nothing of ours can be drawn. Waits until it is closed; a web page shows it and stays.
void ShowError(const std::string& title, const std::string& text);

// Hands on everything that has happened since the last call. Answers whether the player wants to leave.
bool PollEvents(const std::function<void(const SDL_Event&)>& handle);
// Somebody types into a field at this place, in the game's pixels: phones show their keyboard, input methods their list.
void StartTyping(const Rect& field);
void StopTyping();

Listeners<bool>& OnFocusChanged();              // does the player look at this window?
Listeners<bool>& OnPauseChanged();              // put aside: minimised, or in a phone's background
SDL_Renderer* Renderer();                       // null without a window
int RendererNumber();                           // another one: all that was on the graphics card is gone
void RenewRenderer();                           // after a card has lost its memory; everything is drawn again from what we keep
void Present();

}
