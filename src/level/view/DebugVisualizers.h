#pragma once
#include "engine/draw/Label.h"

class Cell;
class Chip;

// A small text on a cell, for debugging falls: whether the cell is locked against falls into it (Lin) or out of it (Lfr), and
// whether a piece leaves it slowly (S!). BoardView::DebugCellVisualizer turns these texts on.
struct DebugCellInfoVisualizer : Component {
    Ref<Label> Text;
    const Cell* Root = nullptr;
    void OnStarted() override;
    void OnUpdate() override;
};

// Shows the position of a piece, and whether it is appearing (B), falls (F), is frozen (Fr), swaps (S) or can't be hit (P).
struct DebugChipVisualizer : Component {
    Ref<Label> Text;
    const Chip* Root = nullptr;
    void OnStarted() override;
    void OnUpdate() override;
};
