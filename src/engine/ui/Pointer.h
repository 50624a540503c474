#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/draw/Drawable.h"

// The state of one touch, or of the mouse. All handlers get the same event, and may pass it on to another object.
struct PointerEvent {
    int pointer = 0;                     // 0: the mouse; touches count from 1
    int button = 0;                      // 0: the primary button
    Vec2 position, pressPosition, delta; // places on the screen, in the game's pixels
    Vec2 scroll;
    bool dragging = false;             // the pointer has moved far enough for a drag; a click can still follow
    float quietBefore = 0;             // QuietFor() at the press
    bool isAlone = true;               // no other finger was down at the same time
    bool isCancelled = false;          // released because the system cancelled the touch; a dragged object must not be dropped
    Drawable* hit = nullptr;           // the topmost drawable on a canvas under the pointer
    Ref<SceneObject> pressed, dragged; // the objects that took the press and the drag
};

// Interfaces for components that react to the pointer. An event goes to the hit object or, if that has no handler for it, to the
// nearest object above that has one. Where no canvas is hit, the event goes to the frontmost object in the world that has a
// BoxCollider and a handler.
// clang-format off
struct PointerClickHandler { virtual void OnPointerClick(PointerEvent& event) = 0; };
struct PointerDownHandler { virtual void OnPointerDown(PointerEvent& event) = 0; };
struct PointerUpHandler { virtual void OnPointerUp(PointerEvent& event) = 0; };
struct PointerEnterHandler { virtual void OnPointerEnter(PointerEvent& event) = 0; };
struct PointerExitHandler { virtual void OnPointerExit(PointerEvent& event) = 0; };
struct BeginDragHandler { virtual void OnBeginDrag(PointerEvent& event) = 0; };
struct DragHandler { virtual void OnDrag(PointerEvent& event) = 0; };
struct EndDragHandler { virtual void OnEndDrag(PointerEvent& event) = 0; };
struct ScrollHandler { virtual void OnScroll(PointerEvent& event) = 0; };
struct SelectHandler { virtual void OnSelect(bool isSelected) = 0; };      // the object pressed last is selected
struct SubmitHandler { virtual void OnSubmit() = 0; };                     // Enter was pressed while the object was selected
// clang-format on

// One input of the pointer or the keyboard.
struct PointerInput {
    enum Kind { move, down, up, scroll, press, release, type, compose } kind;
    int pointer = 0, button = 0;
    Vec2 position, amount;
    std::string text;                    // the key's name, or what was typed
    bool repeats = false;                // repeated, because the key is held down
    bool isCancelled = false;            // a release that must not count as a tap
    bool isByKey = false;                // typed by a key, perhaps as part of a shortcut
    bool shift = false, control = false; // whether these keys are held
};

// Gets keys and typed letters before the game does, while its object is selected. Returns true if the game must not get them.
struct KeyHandler {
    virtual bool OnKey(const PointerInput& input) = 0;
};

// A layer on top of the whole game, such as the developers' controls. It gets all input first.
struct PointerCover {
    virtual ~PointerCover() = default;
    virtual bool HandleInput(const PointerInput& input) = 0; // true: nothing else gets the input
    virtual bool Contains(Vec2 position) const = 0;
};

namespace Pointer {

// ---- input from the window, a test or a scripted player; takes effect in the input phase of the next frame
void Move(Vec2 position, int pointer = 0);
void Down(Vec2 position, int pointer = 0, int button = 0);
void Up(Vec2 position, int pointer = 0, int button = 0);
void Cancel(int pointer); // the system has cancelled this touch: it is released where it was, without a tap
void Scroll(Vec2 position, Vec2 amount);
void Press(const std::string& key, bool repeats = false); // "Escape", "F1", "a"
void Release(const std::string& key);
void Type(const std::string& text, bool isByKey = false); // isByKey: text from a key, which is ignored while Ctrl is held
void Compose(const std::string& text);                    // the word that an input method is still composing; empty: none

// ---- for the game
Vec2 Position();               // position of the mouse or the last active finger; −1, −1 before the first input
Vec2 SteadyPosition();         // the same, but while a finger that is down has not yet moved enough for a drag, the place of its press
bool IsDown(int button = 0);   // 0: the left button or a finger, 1: the right button
bool WentDown(int button = 0); // whether the button was pressed in this frame
bool WentUp(int button = 0);   // whether the button was released in this frame; false if the press was cancelled
Vec2 Wheel();                  // how far the wheel was turned in this frame, in notches; up and right are positive
void SkipWaiting();            // drops all presses and releases that the game hasn't seen yet
float QuietFor();              // seconds since a finger was last put down or lifted, anywhere on the screen
int TouchCount();
float DragThreshold(); // a finger is never quite still, so a drag begins only after this many pixels; on a phone, they are 1.5 mm
bool IsOverUi();       // whether a press would hit something on a canvas, or a cover
bool IsOverButton();   // whether a click of the mouse would press something; false on phones, which have no mouse
std::vector<Drawable*> HitsAt(Vec2 position); // everything on canvases at this position, topmost first
bool IsKeyDown(const std::string& key);       // also true if it was released in this frame, so that a slow frame doesn't miss Ctrl+S
bool WasKeyPressed(const std::string& key);   // whether the key was pressed in this frame; a key that is held counts once
bool WasKeyRepeated(const std::string& key);  // whether a key that's held was repeated in this frame
void Select(SceneObject* object);             // null clears the selection

// Returns this object or the nearest one above it that has such a handler; null if there is none.
template<class Handler> SceneObject* HandlerFor(SceneObject* object) {
    for (Transform* t = object ? object->transform : nullptr; t; t = t->Parent())
        for (auto& component : t->object->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) return t->object;
    return nullptr;
}
// Calls all handlers of one object. An error is logged with its component, and doesn't stop the others.
template<class Handler, class... Args> bool Send(SceneObject* object, void (Handler::*call)(Args...), Args... args);

void SetCover(PointerCover* cover); // must live until the program ends
void Process();                     // called in the input phase of each frame
void Forget();                      // releases all touches and keys, and clears the selection

}

void LogHandlerError(const Component& component);

template<class Handler, class... Args> bool Pointer::Send(SceneObject* object, void (Handler::*call)(Args...), Args... args) {
    if (!object) return false;
    std::vector<Ref<Component>> all;
    for (auto& component : object->Components())
        if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) all.push_back(component.get());
    for (auto& component : all) {
        if (!component) continue;
        try {
            (dynamic_cast<Handler*>(component.get())->*call)(args...);
        } catch (...) {
            if (component) LogHandlerError(*component);
        }
    }
    return !all.empty();
}
