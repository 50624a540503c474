#pragma once
#include "ui/tasks/SimpleUITask.h"

class TextId0;
class TownManager;
struct App;

// The parts of the game that a story uses.
struct StoryContext {
    App& app;
    TownManager& townManager;
    std::function<void(int townId)> travel; // leaves the current town immediately, for the given one
};

// The journey to the second town and the way back, as Mila and Runa tell it.
namespace TutorialStory {

UITaskRef ShowTownStoryTask(StoryContext context, int townId); // ends with the journey to this town
UITaskRef ShowFirstTownStoryTask(StoryContext context);        // offers the journey back to the first town, only once
const TextId0* IntroOf(int townId);                            // the comic that is shown on arrival; null: none

}
