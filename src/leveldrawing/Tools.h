#pragma once
#include <functional>
#include "leveldrawing/LEGrid.h"

// The effect of a tool on a cell. The right mouse button does the same as the left one, or the opposite.
struct LEAction {
    std::function<void(LEGrid&, Point, bool isRight)> click;
    const char *left, *right;                                  // what the two buttons do, in words
    std::function<void(LEGrid&, Point, int step)> scroll = {}; // empty: the wheel does nothing
    enum class Where { cells, rightAnywhere, anywhere } where = Where::cells;
};

enum class ToolGroup { Cells, Pieces, Bonuses, Layers, Ground, Marks };
ENUM_NAMES(ToolGroup, Cells, Pieces, Bonuses, Layers, Ground, Marks)

// A tool of the palette. LETools() lists all of them, one row each.
struct LETool {
    const char* control; // name of its button in the palette
    ToolGroup group;
    const char* kind; // selects its picture, see GetChipIconSpritePath
    const char* name;
    LEAction action;
    // Whether the tool itself places the cells in which new pieces appear. After a click with any other tool, these cells move to
    // the new tops of the columns if they were at the tops before.
    bool placesSpawns = false;

    void Click(LEGrid& grid, Point p, bool isRight) const;
    void Scroll(LEGrid& grid, Point p, float value) const;
};
const std::vector<LETool>& LETools();
const LETool& ToolOf(std::string_view control);
std::string GetChipIconSpritePath(std::string_view type); // `type`: a piece, a layer or a tool's kind

// The pointer over the board, in one frame.
struct LEPointer {
    Point cell = Point::NaN();        // NaN off the board
    bool left = false, right = false; // whether the button is held
    float wheel = 0;
    bool isBlocked = false; // a panel covers the board there
};

// Keeps the current tool and applies it. A held button acts once on each cell that the pointer enters.
class LEInputManager {
public:
    void SetState(const LETool* tool);
    const LETool* State() const { return state; }
    void Update(LEGrid& grid, const LEPointer& pointer, const std::function<void()>& addInputAction);

private:
    const LETool* state = nullptr;
    // The cell that was edited last while the button is held; NaN: off the board, or over a panel.
    Point oldMousePos = Point::NaN();
    bool isHeld = false, beganOnPanel = false; // both describe the current press of a mouse button
};
