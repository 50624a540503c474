#pragma once
#include "town/scene/TownManager.h"
#include "town/story/TutorialComix.h"

struct App;

// The comics in which Mila and Runa talk about the houses, stage by stage. Their texts are in content/texts; a table in the source file
// lists the steps.
class TownComix {
public:
    static constexpr int toTheEnd = std::numeric_limits<int>::max();
    TownComix(App& app, TownManager& townManager) : app(app), townManager(townManager) {}

    // Shows the house's comics for the stage that it has reached when the task starts. If there are none, the task ends immediately.
    UITaskRef ShowBuildingComixTask(int buildingId, int startStep, int endStep);
    UITaskRef MaybeShowFirstTutorialTask();                                     // shown after the very first level
    UITaskRef MaybeShowFirstTownBuildingTutorialTask(const TownInfo& townInfo); // shown on the first visit to a town

    static int StepCount(int buildingId, int stage);                                   // 0: there is nothing to say
    static std::optional<ComixSpeaker> SpeakerOf(int buildingId, int stage, int step); // none: the first town, where only Mila speaks
    // Highlights the target until the comic closes, and keeps the comic from covering it. A tap on the target closes the comic.
    static void HighlightOnComix(TownTapTarget& target, TutorialComix& comix);

private:
    void ShowStep(int buildingId, int stage, int step, int endStep, const SimpleUITask::Finished& onEnd);
    App& app;
    TownManager& townManager;
};
