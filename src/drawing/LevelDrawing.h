#pragma once
#include "drawing/LEGrid.h"

// A level as the editor has it: more room around the board than it needs, and every balance row that somebody might want. What
// leaves the editor is Result(), the level as the campaign has it; whatever was left alone there is as it was opened.
struct LevelDrawing {
    LEGrid Grid;
    LevelStructure Settings;                    // goals, balances, moves, flags; its maps are empty
    LevelStructure opened;                      // its board is empty: the level is new
    Point corner;                               // of the opened board in the grid
    std::optional<std::string> ownText;         // the text of its file, which another level has replaced; empty on the level server

    static LevelStructure CreateDefaultLevelStructure();
    static LevelDrawing New();
    static LevelDrawing Open(const LevelStructure& record);     // throws when it is larger than the grid
    void Load(const LevelStructure& record);                    // in place of what is drawn; it stays the level that was opened
    void Reopen(const LevelStructure& record);                  // its file has changed; the board keeps its place

    void CountInOnes();     // the commonest colour weighs 1, as in the campaign's texts: who adds one there by hand sees how much it is
    LevelStructure Result() const;              // throws when there is no cell
    Point Growth() const;                       // where the opened board's corner lies in the result
    void Saved(const LevelStructure& record);   // `record` counts as the opened level from now on
    void Follow(const LevelDrawing& saved);  // takes over the place of that drawing, and its file unless this one has a text of its own

    FIELDS(Grid, Settings, opened, corner, ownText)

private:
    IntRect Area() const;
};
