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

    // Of the stage that the house has reached when the task begins. Nothing to say: it ends at once.
    UITaskRef ShowBuildingComixTask(int buildingId, int startStep, int endStep);
    UITaskRef MaybeShowFirstTutorialTask();             // behind the very first level
    UITaskRef MaybeShowFirstTownBuildingTutorialTask(const TownInfo& townInfo);     // in a town that has just been reached

    static int StepCount(int buildingId, int stage);    // 0: nothing to say
    static std::optional<ComixSpeaker> SpeakerOf(int buildingId, int stage, int step);      // none: it is Mila's own town
    // Lights it, and leaves it free for the tap that ends both.
    static void HighlightOnComix(TownTapTarget& target, TutorialComix& comix);

private:
    void ShowStep(int buildingId, int stage, int step, int endStep, const SimpleUITask::Finished& onEnd);
    App& app;
    TownManager& townManager;
};
