#pragma once
#include "engine/draw/Label.h"

class Cell;
class Chip;

// Small texts over the board, for who hunts a fault in its falls. Two switches of the BoardView turn them on.
// Locked against falls into it (Lin) and out of it (Lfr); a piece leaves it slowly (S!).
struct DebugCellInfoVisualizer : Component {
    Ref<Label> Text;
    const Cell* Root = nullptr;
    void OnStarted() override;
    void OnUpdate() override;
};

// Where a piece stands, and whether it is being born (B), falls (F), is frozen (Fr), swaps (S) or can't be hit (P).
struct DebugChipVisualizer : Component {
    Ref<Label> Text;
    const Chip* Root = nullptr;
    void OnStarted() override;
    void OnUpdate() override;
};
