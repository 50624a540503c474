#pragma once
#include "ui/tasks/SimpleUITask.h"

class TextId0;
class TownManager;
struct App;

// Who tells it, and what a story may do with the town.
struct StoryContext {
    App& app;
    TownManager& townManager;
    std::function<void(int townId)> travel;             // leaves this town at once
};

// The journey to the second town and the way back, as Mila and Runa tell it.
namespace TutorialStory {

UITaskRef ShowTownStoryTask(StoryContext context, int townId);      // ends with the journey there
UITaskRef ShowFirstTownStoryTask(StoryContext context);             // offers the way back, once
const TextId0* IntroOf(int townId);                                 // said on arrival; null: nothing

}
