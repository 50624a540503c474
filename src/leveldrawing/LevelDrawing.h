#pragma once
#include "leveldrawing/LEGrid.h"

// A level as the editor needs it: with space around the board, and with a spawn balance for every piece that a designer might
// want. Result() returns it as the campaign needs it; whatever wasn't edited is the same as when the level was opened.
struct LevelDrawing {
    LEGrid Grid;
    LevelStructure Settings; // goals, balances, moves and flags; the cells are in Grid instead
    LevelStructure opened;   // the level as it was last opened or saved; for a new level, its board is empty
    Point corner;            // position of the opened board in the grid
    // Set if another drawing has replaced this one in a level file, in a copy or on the level server. It is the text that the file
    // had before, or "" for copies and the server.
    std::optional<std::string> ownText;

    static LevelStructure CreateDefaultLevelStructure();
    static LevelDrawing New();
    static LevelDrawing Open(const LevelStructure& record); // throws if the board is larger than the grid
    void Load(const LevelStructure& record);                // replaces what is drawn; `opened` stays the same
    // Call it when the level's file has changed. A board of the same size keeps its position in the grid.
    void Reopen(const LevelStructure& record);

    // Scales the weights so that the commonest colour gets 1, as in the campaign's level files. This is easier to edit by hand.
    void NormalizeWeights();
    LevelStructure Result() const;            // throws if Area() is empty
    IntRect Area() const;                     // the part of the grid that Result() contains; maxX is −1 if it is empty
    Point Growth() const;                     // where the opened board's upper left corner is in Result()
    void Saved(const LevelStructure& record); // `record` counts as the opened level from now on
    // Called for the drawings in the undo history when `saved` has been saved. Copies its level number and group and, unless
    // `ownText` is set, also `opened` and `corner`.
    void Follow(const LevelDrawing& saved);

    FIELDS(Grid, Settings, opened, corner, ownText)

private:
    Point Corner() const;
};
