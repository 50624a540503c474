#pragma once
#include "town/scene/TownManager.h"
#include "town/story/TutorialComix.h"

struct App;

// What Mila and Runa say about the houses, one stage after the other. The texts stand in content/texts, which steps there are
// in the table of the source file.
class TownComix {
public:
    static constexpr int toTheEnd = std::numeric_limits<int>::max();
    TownComix(App& app, TownManager& townManager) : app(app), townManager(townManager) {}

    // Tells the house's story for the stage that it has reached when the task begins. Without one the task ends at once.
    UITaskRef ShowBuildingComixTask(int buildingId, int startStep, int endStep);
    UITaskRef MaybeShowFirstTutorialTask();             // behind the very first level
    UITaskRef MaybeShowFirstTownBuildingTutorialTask(const TownInfo& townInfo);     // in a town that has just been reached

    static int StepCount(int buildingId, int stage);    // 0: nothing to say
    static std::optional<ComixSpeaker> SpeakerOf(int buildingId, int stage, int step);      // none: it is Mila's own town
    // Lights the house or bridge, and keeps the comic away from it: a tap on it ends both.
    static void HighlightOnComix(TownTapTarget& target, TutorialComix& comix);

private:
    void ShowStep(int buildingId, int stage, int step, int endStep, const SimpleUITask::Finished& onEnd);
    App& app;
    TownManager& townManager;
};
