#include "engine/scene/ComponentFields.h"
#include "level/Match3MainUI.h"
#include "level/view/BoardView.h"
#include "level/view/CellBorders.h"
#include "level/view/DebugVisualizers.h"
#include "level/view/Match3Background.h"
#include "level/view/Match3Utils.h"

void AddBoardComponents() {
    ComponentTypes::Add<BoardView, Looks, CellBorder, ReusableFx, TournamentItemCollectedFxView, Match3Camera, Match3Background, TaskSlot,
                        TasksPanel, TrickSlot, Settings, Match3MainUI, DebugCellInfoVisualizer, DebugChipVisualizer>();
}
