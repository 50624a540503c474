#pragma once
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"
#include "match3/pieces/Layers.h"

// A bird climbs the board: each feather that the player collects moves it up by one cell. At the top it leaves the board and
// counts for the goal; if the goal needs more, the next bird appears.
struct ChipModelBirdMove : ChipModelColor { // a coloured piece with a feather
    using ChipModelColor::ChipModelColor;
    void OnDestroy(const HitReason& reason) override;
};

class BirdManager {
public:
    BirdManager(GameCore& core, const LevelStructure& level) : core(core), level(level) {}

    void OnBirdMoveChipDestroyed() { ++collected; }
    void SpendCollectedMove() { --collected; }
    bool CheckNeedAnyMove() const { return collected > 0; }
    void Reset() { collected = 0; }
    LogicProcessBase& GetBirdMoveProcess();

    // Returns a random bird, or null if there is none. With n birds, it uses n − 1 random numbers.
    Chip* GetBird() const;
    Cell* GetNextCell(const Chip& bird) const; // the next cell above the bird, skipping holes; null at the top
    // Returns a random free cell in which a new bird can appear. If there is none, it returns null and uses no random number.
    Cell* GetRandomBirdBornPoint() const;
    // Call it after a step or a swap: a bird that is now at the top leaves the board, in a child process of `parent`.
    void RunDestroyIfNeeded(LogicProcessBase& parent, const Cell& cell1, const Cell& cell2);
    void AddTo(BoardHash& hash) const;

private:
    GameCore& core;
    const LevelStructure& level;
    int collected = 0;
};
