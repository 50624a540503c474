#include "engine/scene/ComponentFields.h"
#include "level/BoardView.h"
#include "level/CellBorders.h"
#include "level/DebugVisualizers.h"
#include "level/Match3Background.h"
#include "level/Match3MainUI.h"
#include "level/Match3Utils.h"

void AddBoardComponents() {
    ComponentTypes::Add<BoardView, Looks, CellBorder, ReusableFx, TournamentItemCollectedFxView, Match3Camera, Match3Background, TaskSlot,
                        TasksPanel, TrickSlot, Settings, Match3MainUI, DebugCellInfoVisualizer, DebugChipVisualizer>();
}
