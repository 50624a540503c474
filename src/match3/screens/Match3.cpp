#include "engine/scene/ComponentFields.h"
#include "match3/screens/LevelPopup.h"
#include "match3/screens/LevelQuestions.h"
#include "match3/screens/Match3Strips.h"
#include "match3/screens/WinScreen.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/services/Flow.h"

void AddBoardComponents();

// What the samples of its questions ask about. It ends with them, since there is only one level at a time.
struct SampleLevel : Component, BoardPlayer {
    std::optional<GameCore> core;
    int CampaignProgress() const override { return 11; }
};
static GameCore& BeginLevel(SceneObject& copy, App& app) {
    auto& level = copy.Add<SampleLevel>();
    return level.core.emplace(BoardWorld{.player = &level}, StartLevel(app.levels->GetLevelStructure(12)));
}

// The level being played, and the screens around it.
Feature Match3Feature() {
    return {
        .addComponents =
            [] {
                AddBoardComponents();
                ComponentTypes::Add<Match3_StripUI, Match3_LevelsCompleteUI, Match3TrickUsageHintUI, HeartAtStake, HouseNeed, HardnessPlate,
                                    StakeSlot, EventStakes, BoosterSlot, BoosterPanel, RetryMatch3Popup, PreDefeatPopup, ExitLevel,
                                    NewBoosterPopup, WinScreenItem, WinScreen, SampleLevel>();
            },
        .samples = {{"RetryMatch3Popup",
                     [](SceneObject& copy, App& app) { copy.Need<RetryMatch3Popup>().Init(app, 1, app.levels->GetLevelStructure(12)); }},
                    {"PreDefeatPopup", [](SceneObject& copy, App& app) { copy.Need<PreDefeatPopup>().Init(app, BeginLevel(copy, app)); }},
                    {"ExitLevel", [](SceneObject& copy, App& app) {
                         auto& question = copy.Need<ExitLevel>();
                         question.SetApp(app);
                         question.Initialize(BeginLevel(copy, app), {});
                     }}}};
}
