#pragma once
#include <functional>
#include <string>
#include "engine/Listeners.h"
#include "engine/Math.h"

union SDL_Event;
struct SDL_Renderer;
struct Pixels;

// The window and its renderer. There is at most one: without a window everything else works, but nothing is drawn.
namespace Window {

struct Options {
    std::string title;
    int width = 1920, height = 1080; // device pixels
};
void Open(const Options& options); // throws when there is no display; see HasDisplay
// Opens the window with the place and size of the last session; at the first start, as large as the screen allows.
void OpenForPlayer(const std::string& title);
void ShowIcon(const Pixels& icon); // shows an icon beside the title and in the system's list of windows
void Close();
bool IsOpen();
bool IsSeen();     // false while the window is minimised or hidden
bool HasDisplay(); // false with the offscreen driver, which shows nothing

// Shows a message box of the system, for when the game can't draw anything, and waits until it is closed. In a browser
// the page shows the text, and this returns immediately.
void ShowError(const std::string& title, const std::string& text);

// Calls `handle` for each new event. Returns whether the player wants to quit.
bool PollEvents(const std::function<void(const SDL_Event&)>& handle);
// Starts text input in a field at this place, in the game's pixels: phones show their keyboard, and input methods show their list
// there.
void StartTyping(const Rect& field);
void StopTyping();

Listeners<bool>& OnFocusChanged(); // whether the window has the focus
Listeners<bool>& OnPauseChanged(); // true: minimised, hidden by the browser, or in a phone's background
SDL_Renderer* Renderer();          // null without a window
int RendererNumber();              // changes when everything on the GPU has been lost
void RenewRenderer();              // call it when the GPU has lost its memory; textures are recreated when drawn
void Present();
inline bool isOutdated = true; // the next frame is drawn even if nothing has moved: a texture or the window itself has changed

}
