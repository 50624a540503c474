#include "engine/scene/ComponentFields.h"
#include "match3/screens/ChestEventPopup.h"
#include "match3/screens/LevelPopup.h"
#include "match3/screens/LevelQuestions.h"
#include "match3/screens/Match3Samples.h"
#include "match3/screens/Match3Strips.h"
#include "match3/screens/WinScreen.h"
#include "match3/screens/WinScreenSpecialEvent.h"

void AddBoardComponents();

// The level being played, and the screens around it.
Feature Match3Feature() {
    return {
        .addComponents =
            [] {
                AddBoardComponents();
                ComponentTypes::Add<Match3_StripUI, Match3_LevelsCompleteUI, Match3TrickUsageHintUI, HeartAtStake, HouseNeed, HardnessPlate,
                                    StakeSlot, EventStakes, BoosterSlot, BoosterPanel, RetryMatch3Popup, PreDefeatPopup, ExitLevel,
                                    NewBoosterPopup, WinScreenItem, WinScreen, WinScreenSpecialEvent, ChestEventPopup, SampleLevel>();
            },
        .samples = Match3Samples(),
    };
}
