#include "engine/scene/ComponentFields.h"
#include "level/ChestEventPopup.h"
#include "level/LevelPopup.h"
#include "level/LevelQuestions.h"
#include "level/Match3Samples.h"
#include "level/Match3Strips.h"
#include "level/WinScreen.h"
#include "level/WinScreenSpecialEvent.h"

void AddBoardComponents();

// The level being played, and the screens around it.
Feature LevelFeature() {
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
