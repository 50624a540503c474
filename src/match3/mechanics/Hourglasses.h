#pragma once
#include "match3/board/LevelStructure.h"
#include "match3/pieces/Layers.h"

// Ladybugs, named "hourglasses" in the code, fall with the other pieces and leave the board at an exit.
struct ChipModelHourGlass : ChipModelBase {
    using ChipModelBase::ChipModelBase;
    void OnChangedPosition() override;
    void OnBecameTopModel() override;
};

class HourglassManager {
public:
    HourglassManager(GameCore& core, const LevelStructure& level) : core(core), level(level) {}
    bool IsExit(Point pos) const;
    void SetNeedCheckFlag() { needCheck = true; }
    void CheckExits(); // call it once in each logic frame
    void AddTo(BoardHash& hash) const;

private:
    GameCore& core;
    const LevelStructure& level;
    bool needCheck = true;
};
