#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/draw/Drawable.h"

// One touch, or the mouse, and what becomes of it. Handlers get the same event and may hand it on to another object.
struct PointerEvent {
    int pointer = 0;                            // 0: the mouse; touches have numbers of their own
    int button = 0;                             // 0: the primary one
    Vec2 position, pressPosition, delta;        // on the screen
    Vec2 scroll;
    bool dragging = false;                      // it has moved too far for a click
    bool isAlone = true;                        // no other one was down meanwhile
    bool isCancelled = false;                   // it let go because the system took it away; what it dragged isn't dropped
    Drawable* hit = nullptr;                    // the topmost thing on a canvas under it
    Ref<SceneObject> pressed, dragged;          // who took the press, and the drag
};

// What a component can do with the pointer. An event goes to the nearest of the hit object and those above it that can.
// Where no canvas is hit, that is the frontmost thing in the world with a BoxCollider and a handler of its own.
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
struct SelectHandler { virtual void OnSelect(bool isSelected) = 0; };      // the last thing that was pressed is selected
struct SubmitHandler { virtual void OnSubmit() = 0; };                     // Enter on what is selected
// clang-format on

// One thing that pointer or keys did.
struct PointerInput {
    enum Kind { move, down, up, scroll, press, release, type, compose } kind;
    int pointer = 0, button = 0;
    Vec2 position, amount;
    std::string text;                           // the key's name, or what was typed
    bool repeats = false;                       // the key is held down
    bool isCancelled = false;                   // a finger that goes up without having meant anything
    bool isByKey = false;                       // typed, perhaps by a shortcut
    bool shift = false, control = false;        // held meanwhile
};

// Who is selected and takes keys gets them, with typed letters, before the game hears of them. True: it shall hear nothing.
struct KeyHandler {
    virtual bool OnKey(const PointerInput& input) = 0;
};

// What lies over the whole game, such as the developers' controls, is asked first.
struct PointerCover {
    virtual ~PointerCover() = default;
    virtual bool Takes(const PointerInput& input) = 0;      // true: nobody else hears it
    virtual bool LiesAt(Vec2 position) const = 0;
};

namespace Pointer {

// ---- what the window, a test or a scripted player does; takes effect in the input phase of the next frame
void Move(Vec2 position, int pointer = 0);
void Down(Vec2 position, int pointer = 0, int button = 0);
void Up(Vec2 position, int pointer = 0, int button = 0);
void Cancel(int pointer);                       // the system has taken this finger away: it lets go where it was, and taps nothing
void Scroll(Vec2 position, Vec2 amount);
void Press(const std::string& key, bool repeats = false);      // "Escape", "F1", "a"
void Release(const std::string& key);
void Type(const std::string& text, bool isByKey = false);      // letters; from a key they count only without Ctrl
void Compose(const std::string& text);          // the word that an input method still works on; empty: none any more

// ---- what the game asks
Vec2 Position();                                // of the mouse, or the finger that did something last; −1, −1 before there was any
bool IsDown(int button = 0);                    // it is pressed now; 0: the first button or a finger, 1: the second
bool WentDown(int button = 0);                  // in this frame
bool WentUp(int button = 0);                    // never, when it was cancelled
Vec2 Wheel();                                   // turned in this frame, in notches; up and right count positive
void SkipWaiting();                             // the game sees no press any more that came before the one that is handled now
int TouchCount();
bool IsOverUi();                                // something on a canvas, or a cover, would take it
std::vector<Drawable*> HitsAt(Vec2 position);   // topmost first
bool IsKeyDown(const std::string& key);
bool WasKeyPressed(const std::string& key);     // in this frame; a key that is held counts once
void Select(SceneObject* object);               // null: nothing

// The nearest object from here upwards with such a handler, or null.
template<class Handler> SceneObject* HandlerFor(SceneObject* object) {
    for (Transform* t = object ? object->transform : nullptr; t; t = t->Parent())
        for (auto& component : t->object->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) return t->object;
    return nullptr;
}
// Hands an event to all handlers on one object. An error is logged with its component and stops nobody.
template<class Handler, class... Args> bool Send(SceneObject* object, void (Handler::*call)(Args...), Args... args);

void SetCover(PointerCover* cover);             // it lives to the end of the program
void Process();                                 // the input phase
void Forget();                                  // no touch, no key, nothing selected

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
