#pragma once
#include <functional>
#include "drawing/LEGrid.h"

// What a tool does with a cell. The right button goes the other way.
struct LEAction {
    std::function<void(LEGrid&, Point, bool isRight)> click;
    const char *left, *right;                                   // in words
    std::function<void(LEGrid&, Point, int step)> scroll = {};  // empty: the wheel does nothing
    enum class Where { cells, rightAnywhere, anywhere } where = Where::cells;
};

enum class ToolGroup { Cells, Pieces, Bonuses, Layers, Ground, Marks };
ENUM_NAMES(ToolGroup, Cells, Pieces, Bonuses, Layers, Ground, Marks)

// All tools of the palette, a row each.
struct LETool {
    const char* control;                                        // the palette's button
    ToolGroup group;
    const char* kind;                                           // what its picture shows
    const char* name;
    LEAction action;
    bool placesSpawns = false;                                  // else the spawn cells follow the top of the board

    void Click(LEGrid& grid, Point p, bool isRight) const;
    void Scroll(LEGrid& grid, Point p, float value) const;
};
const std::vector<LETool>& LETools();
const LETool& ToolOf(std::string_view control);
std::string GetChipIconSpritePath(std::string_view type);       // of a piece, a layer or a tool's kind

// The pointer over the board, in one frame.
struct LEPointer {
    Point cell = Point::NaN();                                  // off the board
    bool left = false, right = false;                           // held
    float wheel = 0;
    bool isBlocked = false;                                     // by a panel
};

// Holds the current tool. A held button acts once on each cell that the pointer enters.
class LEInputManager {
public:
    void SetState(const LETool* tool);
    const LETool* State() const { return state; }
    void Update(LEGrid& grid, const LEPointer& pointer, const std::function<void()>& addInputAction);

private:
    const LETool* state = nullptr;
    Point oldMousePos = Point::NaN();                           // where the stroke was last; NaN: off the board, or over a panel
    bool isHeld = false, beganOnPanel = false;                  // the press
};
