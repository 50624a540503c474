#include "match3/screens/Match3Components.h"
#include "engine/scene/ComponentFields.h"
#include "match3/screens/BoardView.h"
#include "match3/screens/CellBorders.h"
#include "match3/screens/EventStakes.h"
#include "match3/screens/LevelPopup.h"
#include "match3/screens/LevelQuestions.h"
#include "match3/screens/Match3Background.h"
#include "match3/screens/Match3Strips.h"
#include "match3/screens/Match3Utils.h"
#include "match3/screens/WinScreen.h"

void AddMatch3ComponentTypes() {
    ComponentTypes::Add<BoardView, Looks, CellBorder, ReusableFx, TournamentItemCollectedFxView, Match3Camera, Match3Background,
                        TaskSlot, TasksPanel, TrickSlot, Settings, Match3MainUI,
                        Match3_StripUI, Match3_LevelsCompleteUI, Match3TrickUsageHintUI,
                        StakeSlot, EventStakes, BoosterSlot, BoosterPanel, RetryMatch3Popup, PreDefeatPopup, ExitLevel, NewBoosterPopup, WinScreenItem, WinScreen>();
}
