#pragma once
#include <functional>
#include <span>
#include <string>
#include <vector>
#include "engine/Math.h"

// Controls for developers, over the whole game. A component says anew in each frame what it wants to show:
//
//     void OnGui() override {
//         Gui::Row row;                                // closes itself, also when an error leaves it
//         Gui::Label("Coins:");
//         Gui::TextField(coins, {.width = 50});
//         if (Gui::Button("Apply", {.width = 60})) …   // pressed: once, in the pass after the tap
//     }
//
// What stands outside a row or column goes down the left edge. While a field is typed into, the game hears no key; where a
// control lies, it hears no pointer. For players OnGui is never called.
namespace Gui {

// In units of the scale; 0: as much as it needs.
struct Size {
    float width = 0, height = 0, maxWidth = 0, maxHeight = 0;
};
void SetScale(Vec2 origin, float scale);                // both in pixels of the device; each OnGui begins with {0, 0} and 1

void Label(const std::string& text, Size size = {}, const std::string& hover = {});     // `hover` shows under the mouse
bool Button(const std::string& caption, Size size = {});
bool Toggle(bool& isOn, const std::string& caption, Size size = {});                    // true: switched
bool TextField(std::string& text, Size size = {});                                      // true: typed into
bool Toolbar(int& chosen, std::span<const std::string> names, Size size = {});          // −1: none is marked
void Space(float way);
const std::string& HoverText();                         // the one that is shown now

class Group {                                           // see those below
public:
    Group(const Group&) = delete;
    ~Group();

protected:
    Group(bool isRow, Size size);
    Group() = default;
};
struct Row : Group {
    explicit Row(Size size = {}) : Group(true, size) {}
};
struct Column : Group {                                 // long texts break at its width
    explicit Column(Size size = {}) : Group(false, size) {}
};
struct Area : Group {                                   // anywhere, on a background of its own
    Area(const Rect& place, const Color& background);
    ~Area();
};
class ScrollView : public Group {                       // by wheel or finger
public:
    ScrollView(Vec2& position, Size size);
    ~ScrollView();

private:
    Vec2& position;
    Rect seen;
    uint64_t id;
};
class Disabled {                                        // what follows can be seen, but not used
public:
    explicit Disabled(bool isDisabled);
    ~Disabled();
    Disabled(const Disabled&) = delete;

private:
    const bool before;
};

// An error ends only what this draws. It is shown there, and logged once for as long as every pass repeats it.
void Try(const std::string& name, const std::function<void()>& draw);

// ---- for the engine, the app and tests

void SetDeveloper(std::function<bool()> isDeveloper);   // asked in each frame; nobody is one until this is set
bool IsDeveloper();
void Pass();                                            // between layout and drawing
void Paint();                                           // what the last pass has said

struct Control {
    enum class Kind { label, button, toggle, field, view, panel } kind;
    std::string caption;
    Rect place, seen;                                   // whole, and without what is cut off; in the game's pixels, y up
    bool isEnabled;
    uint64_t id, view;                                  // the scroll view that it stands in; 0: none
};
const std::vector<Control>& Controls();                 // of the last pass

}
