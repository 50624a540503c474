#pragma once
#include "drawing/LEGrid.h"

// A level as the editor needs it: with space around the board, and with a spawn balance for every piece that a designer might
// want. Result() returns it as the campaign needs it; whatever wasn't edited is the same as when the level was opened.
struct LevelDrawing {
    LEGrid Grid;
    LevelStructure Settings;                    // goals, balances, moves and flags; the cells are in Grid instead
    LevelStructure opened;                      // if its board is empty, the level is new
    Point corner;                               // position of the opened board in the grid
    // Set if another drawing has replaced this one. If that happened in a level file, this is the text that the file had before.
    // If it happened on the level server, this is "".
    std::optional<std::string> ownText;

    static LevelStructure CreateDefaultLevelStructure();
    static LevelDrawing New();
    static LevelDrawing Open(const LevelStructure& record);     // throws if it is larger than the grid
    void Load(const LevelStructure& record);                    // replaces what is drawn; `opened` stays the same
    // Call it when the level's file has changed. The board keeps its position in the grid.
    void Reopen(const LevelStructure& record);

    // Scales the weights so that the commonest colour gets 1, as in the campaign's level files. This is easier to edit by hand.
    void NormalizeWeights();
    LevelStructure Result() const;              // throws if the board has no cell
    Point Growth() const;                       // where the opened board's upper left corner is in Result()
    void Saved(const LevelStructure& record);   // `record` counts as the opened level from now on
    void Follow(const LevelDrawing& saved);  // adopts number and group of `saved`; also `opened` and `corner`, unless `ownText` is set

    FIELDS(Grid, Settings, opened, corner, ownText)

private:
    IntRect Area() const;
};
