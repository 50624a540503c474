#pragma once
#include "engine/draw/Label.h"

class Cell;
class Chip;

// Small texts over the board, for debugging falls. Two switches of the BoardView turn them on. This one shows whether a cell is
// locked against falls into it (Lin) or out of it (Lfr), and whether a piece leaves it slowly (S!).
struct DebugCellInfoVisualizer : Component {
    Ref<Label> Text;
    const Cell* Root = nullptr;
    void OnStarted() override;
    void OnUpdate() override;
};

// Shows the position of a piece, and whether it is being born (B), falls (F), is frozen (Fr), swaps (S) or can't be hit (P).
struct DebugChipVisualizer : Component {
    Ref<Label> Text;
    const Chip* Root = nullptr;
    void OnStarted() override;
    void OnUpdate() override;
};
