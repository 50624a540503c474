#include <SDL.h>
#include <emscripten.h>
#include <map>
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/Machine.h"
#include "engine/draw/Font.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/json/JsonRead.h"

// The interface between the game and its web page. The page's side is in page.js.

// clang-format off
EM_JS(char*, GetLaunchData, (), { return stringToNewUTF8(JSON.stringify(Module.boot.launch || null)); });
EM_JS(void, SendToPage, (const char* event, const char* json), { Module.boot.hear(UTF8ToString(event), JSON.parse(UTF8ToString(json))); });
EM_JS(void, AskOfPage, (const char* question, int number), {
    const hear = answer => Module.page.call(json => _PageAnswers(number, json), JSON.stringify(answer ?? null));
    Module.boot.hear(UTF8ToString(question), null, hear);
});
EM_JS(bool, CanPageBeFull, (), { return !!(document.fullscreenEnabled || document.webkitFullscreenEnabled); });
EM_JS(bool, IsPageFull, (), { return !!(document.fullscreenElement || document.webkitFullscreenElement); });
EM_JS(void, SetPageFull, (bool on), { Module.page.setFull(on); });
EM_JS(float, InsetAt, (const char* side), { return Module.page.inset(UTF8ToString(side)); });
EM_JS(float, PageDpi, (), { return Module.page.dpi(); });
EM_JS(void, AskMachine, (int number), {
    Module.page.machine().then(machine => Module.page.call(json => _PageAnswers(number, json), JSON.stringify(machine)));
});
EM_JS(bool, IsHeld, (), { return matchMedia('(pointer: coarse)').matches; });
// Doesn't use the page's aspect ratio: with a phone's keyboard open, the page may be wider than high.
EM_JS(bool, IsHeldUpright, (), {
  return screen.orientation ? screen.orientation.type.startsWith('portrait') : matchMedia('(orientation: portrait)').matches;
});
EM_JS(void, OpenKeyboard, (double x, double y, double width, double height), { Module.page.type(x, y, width, height); });
EM_JS(void, CloseKeyboard, (), { Module.page.stopTyping(); });
// clang-format on

std::optional<std::string> Device::LaunchData() {
    char* data = GetLaunchData();
    std::string text = data;
    std::free(data);
    return text;
}
void Device::NotifyPage(const std::string& event, const std::string& json) { SendToPage(event.c_str(), json.c_str()); }

static std::map<int, std::function<void(const std::string&)>> questions; // callbacks that wait for the page's answer
static int Await(std::function<void(const std::string& json)> onAnswer) {
    static int lastNumber = 0;
    questions[++lastNumber] = std::move(onAnswer);
    return lastNumber;
}
void Device::AskPage(const std::string& question, std::function<void(const std::string& json)> onAnswer) {
    AskOfPage(question.c_str(), Await(std::move(onAnswer)));
}
void Machine::Ask(std::function<void(const Machine&)> onAnswer) {
    AskMachine(Await([onAnswer = std::move(onAnswer)](const std::string& json) {
        Machine machine;
        ReadJson(JsonValue::Parse(json), machine);
        onAnswer(machine);
    }));
}
bool Device::HasBrowser() { return true; }
// Returns an address relative to the game's web page. The folder content/legal is copied next to the page, so the address begins
// with "legal/" instead of "/content/legal/".
std::string Device::AddressOfOwnPage(const std::string& file) { return file.substr(file.starts_with("/content/") ? 9 : 0); }

bool Screen::HasFullScreen() { return CanPageBeFull(); }
bool Screen::IsFullScreen() { return IsPageFull(); }
void Screen::SetFullScreen(bool on) { SetPageFull(on); }

// Phone keyboards and input methods write only into an HTML field, so the page opens one on top of the game's own field. Its place is
// passed in fractions of the page.
void Window::StartTyping(const Rect& field) {
    const Vec2 all = Screen::Size();
    SDL_StartTextInput();
    OpenKeyboard(field.x / all.x, 1 - field.Top() / all.y, field.width / all.x, field.height / all.y);
}
void Window::StopTyping() {
    SDL_StopTextInput();
    CloseKeyboard();
}

extern "C" {

// 0: no; 1: yes; 2: only those of pictures that cover the screen.
EMSCRIPTEN_KEEPALIVE int WantsDensePages() { return Screen::IsDense() ? 1 : Screen::IsDense(true) ? 2 : 0; }

EMSCRIPTEN_KEEPALIVE void PageChangesShape() {
    // SDL sets the size of the canvas, so the browser clears it. The next frame must be drawn, and must not be skipped to save battery.
    Window::isOutdated = true;
    Engine::DelayUntil({});
    Screen::SetInsets({.left = InsetAt("Left"), .top = InsetAt("Top"), .right = InsetAt("Right"), .bottom = InsetAt("Bottom")});
    Screen::SetDpi(PageDpi());
    using enum Device::Orientation;
    Device::orientation = !IsHeld() ? Undefined : IsHeldUpright() ? Portrait : Landscape;
}

// A hidden page gets no more frames and may never be shown again, so listeners are notified immediately.
EMSCRIPTEN_KEEPALIVE void PageHides(bool hidden) { Window::OnPauseChanged().InvokeAll("Window", hidden); }

// Called after the browser has lost everything on the GPU: the renderer and all textures must be created again.
EMSCRIPTEN_KEEPALIVE void PageLostTextures() { Window::RenewRenderer(); }

// Writes the browser's errors into the game's log.
EMSCRIPTEN_KEEPALIVE void PageLogs(const char* error) { EngineLog::Write(LogLevel::error, "Page", error); }

EMSCRIPTEN_KEEPALIVE void PageAnswers(int question, const char* json) {
    if (const auto asked = questions.extract(question)) asked.mapped()(json);
}

EMSCRIPTEN_KEEPALIVE bool PageCanWrite(int letter) { return Font::HasLetter(static_cast<char32_t>(letter)); }

// Queues the text as events, so that letters and keys stay in order. One event has room for only a few letters.
EMSCRIPTEN_KEEPALIVE void PageTypes(const char* text) {
    while (*text) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        text += SDL_utf8strlcpy(event.text.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
    }
}
// Text that an input method is still composing: it is shown, but not entered yet. The browser doesn't report keys that
// are released meanwhile, so all keys count as released now.
EMSCRIPTEN_KEEPALIVE void PageComposes(const char* text) {
    SDL_ResetKeyboard();
    SDL_Event event{};
    event.type = SDL_TEXTEDITING;
    SDL_utf8strlcpy(event.edit.text, text, sizeof event.edit.text);
    SDL_PushEvent(&event);
}
// The system has cancelled this touch. The cancellation is queued as an event, too, because SDL may deliver the press only in the
// next frame.
EMSCRIPTEN_KEEPALIVE void PageCancels(int finger) {
    SDL_Event event{};
    event.type = SDL_USEREVENT;
    event.user.code = finger;
    SDL_PushEvent(&event);
}
// Text that was copied in another program, to be pasted here.
EMSCRIPTEN_KEEPALIVE void PageSetsClipboard(const char* text) { SDL_SetClipboardText(text); }
EMSCRIPTEN_KEEPALIVE void PagePresses(int key) {
    for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = key;
        SDL_PushEvent(&event);
    }
}
}

void Window::OpenForPlayer(const std::string& title) { // the page determines the window's size
    PageChangesShape();
    Open({title});
}
