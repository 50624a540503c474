#pragma once
#include <functional>
#include <span>
#include <string>
#include <vector>
#include "engine/Math.h"

class Component;

// Controls for developers, on top of the whole game. A component calls these functions in each frame to show its controls:
//
//     void OnGui() override {
//         Gui::Row row;                                // its destructor closes it, also after an error
//         Gui::Label("Coins:");
//         Gui::TextField(coins, {.width = 50});
//         if (Gui::Button("Apply", {.width = 60})) …   // true once, in the pass after the tap
//     }
//
// Controls outside a row or column are placed one below the other at the left edge. While the developer types into a field, the
// game gets no keys. Where a control is, the game gets no pointer input. OnGui is never called for players.
//
// The controls are Dear ImGui's. The functions add ids, so that callers needn't invent any, scrolling by finger, errors that end only
// their own part of a panel, and the list of all controls that tests use.
namespace Gui {

// In the units that SetScale sets; 0: as much as the control needs. Only a ScrollView uses `height`.
struct Size {
    float width = 0, height = 0, maxWidth = 0;
};
// `origin`: in device pixels. `scale`: device pixels per unit. Each OnGui begins with {0, 0} and 1.
void SetScale(Vec2 origin, float scale);

void Label(const std::string& text, Size size = {}, const std::string& hover = {}); // `hover`: shown while the mouse is over it
bool Button(const std::string& caption, Size size = {});
bool Toggle(bool& isOn, const std::string& caption, Size size = {});           // returns true if it was switched
bool TextField(std::string& text, Size size = {});                             // returns true if the text was changed
bool Toolbar(int& chosen, std::span<const std::string> names, Size size = {}); // −1: none is chosen
void Space(float length);
const std::string& HoverText(); // the hover text that is shown now

class Group { // base of the groups below
public:
    Group(const Group&) = delete;
    ~Group();

protected:
    Group(bool isRow, Size size);
};
struct Row : Group {
    explicit Row(Size size = {}) : Group(true, size) {}
};
struct Column : Group { // controls one below the other; long texts are wrapped
    explicit Column(Size size = {}) : Group(false, size) {}
};
class Area { // a group at any place, with its own background
public:
    Area(const Rect& place, const Color& background);
    ~Area();
    Area(const Area&) = delete;
};
class ScrollView { // a group that scrolls by wheel or finger
public:
    ScrollView(Vec2& position, Size size = {}); // a size of 0: all room that is left
    ~ScrollView();
    ScrollView(const ScrollView&) = delete;
};
class Disabled { // while a Disabled exists, new controls are shown, but can't be used
public:
    explicit Disabled(bool isDisabled);
    ~Disabled();
    Disabled(const Disabled&) = delete;
};

// Calls `draw`. If it throws an error, only this part ends, and shows the error. An error that is repeated in every pass is
// logged only once.
void Try(const std::string& name, const std::function<void()>& draw);

// ---- for the engine, the app and tests

void SetDeveloper(std::function<bool()> isDeveloper); // isDeveloper is called in each frame; empty: no developer
bool IsDeveloper();
void Pass(); // calls OnGui of all components; runs between layout and drawing

struct Control {
    enum class Kind { label, button, toggle, field, view, panel } kind;
    std::string caption;
    Rect place, seen; // the whole control, and its visible part; in the game's pixels, y up
    bool isEnabled;
    uint64_t id, view;      // view: the scroll view that contains it; 0: none
    const Component* owner; // the component that shows it
};
const std::vector<Control>& Controls(); // all controls of the last pass

}
