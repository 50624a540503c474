#include "engine/scene/ComponentFields.h"
#include "match3/screens/BoardView.h"
#include "match3/screens/CellBorders.h"
#include "match3/screens/DebugVisualizers.h"
#include "match3/screens/Match3Background.h"
#include "match3/screens/Match3MainUI.h"
#include "match3/screens/Match3Utils.h"

void AddBoardComponents() {
    ComponentTypes::Add<BoardView, Looks, CellBorder, ReusableFx, TournamentItemCollectedFxView, Match3Camera, Match3Background, TaskSlot,
                        TasksPanel, TrickSlot, Settings, Match3MainUI, DebugCellInfoVisualizer, DebugChipVisualizer>();
}
