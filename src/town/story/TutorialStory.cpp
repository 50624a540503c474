#include "town/story/TutorialStory.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "foundation/Log.h"
#include "town/scene/TownManager.h"
#include "town/story/TownComix.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"

static const Log logger = Log::create("TutorialStory");

namespace {

enum class Act { none, cameraToTrain, showTrain, travel, offerWayBack };

struct StoryStep {
    const TextId0* text; // null: no comic, only the act
    std::string_view prefab;
    ComixSpeaker speaker;
    Act act = Act::none; // done when the player taps the comic
};

constexpr std::string_view emilyLeft = "TutorialComix", villageGirlRight = "TutorialComix_Right_VillageGirl",
                           emilyForTrain = "TutorialComix_Left_ForTrain_Emily", emilyWithTrainBtn = "TutorialComix_Left_WithTrainBtn_Emily";

const std::vector<StoryStep> journey = {
    {&TextId::comix_secondTown_step0_emily, emilyLeft, ComixSpeaker::Emily},
    {nullptr, "", {}, Act::cameraToTrain},
    {&TextId::comix_secondTown_step0_villageGirl, villageGirlRight, ComixSpeaker::VillageGirl},
    {&TextId::comix_secondTown_step1_emily, emilyLeft, ComixSpeaker::Emily},
    {&TextId::comix_secondTown_step2_villageGirl, villageGirlRight, ComixSpeaker::VillageGirl},
    {&TextId::comix_secondTown_step3_emily, emilyLeft, ComixSpeaker::Emily},
    {&TextId::comix_secondTown_step4_villageGirl, villageGirlRight, ComixSpeaker::VillageGirl},
    {&TextId::comix_secondTown_step5_emily, emilyLeft, ComixSpeaker::Emily},
    {&TextId::comix_secondTown_step6_villageGirl, villageGirlRight, ComixSpeaker::VillageGirl, Act::showTrain},
    {&TextId::comix_secondTown_step7_emily, emilyForTrain, ComixSpeaker::Emily, Act::travel}};
const std::vector<StoryStep> wayBack = {
    {&TextId::comix_secondTown_backToFirstTown1_emily, emilyWithTrainBtn, ComixSpeaker::Emily, Act::offerWayBack}};

void Run(const StoryContext& context, Act act, int element) {
    TownPointOfInterestObject* train = context.townManager.GetPointOfInterestObj(PointOfInterestId::train);
    switch (act) {
    case Act::none:
    case Act::cameraToTrain: return;
    case Act::showTrain:
        if (train) train->Highlight(true);
        return;
    case Act::travel:
        if (train) train->Highlight(false);
        return context.travel(TownInfos::secondTownId);
    case Act::offerWayBack:
        context.app.commands->ExecuteOrFail(SetTutorialBackToFirstTownShownCommand{true});
        if (element >= 0) context.travel(TownInfos::firstTownId);
        return;
    }
}

void ShowStep(const StoryContext& context, const std::vector<StoryStep>& steps, size_t number, const SimpleUITask::Finished& onEnd) {
    if (number >= steps.size()) return onEnd();
    const StoryStep& step = steps[number];
    auto next = [context, &steps, number, onEnd] {
        if (!TryToOpen([&] { ShowStep(context, steps, number + 1, onEnd); })) onEnd();
    };
    if (!step.text) {
        UITaskRef camera = context.townManager.CameraToPointOfInterestTask(PointOfInterestId::train, false, true);
        if (!camera) return next();
        camera->onFinish.Add(next);
        return camera->StartTask();
    }
    logger.info("Showing " + step.text->Key());
    const bool isForTrain = step.act == Act::travel;
    auto& comix = Templates::Create<TutorialComix>(step.prefab)
                      .Init(*step.text, {}, false, isForTrain ? ComixVeil::Transparent : ComixVeil::Black, step.speaker);
    if (auto* train = isForTrain ? context.townManager.GetPointOfInterestObj(PointOfInterestId::train) : nullptr)
        comix.AvoidCovering(*train);
    comix.onClickElement.Add(&comix, [context, act = step.act, &comix](int element) {
        if (comix.IsFinishingOrFinished()) return; // a double tap
        Run(context, act, element);                // before the comic closes, because its onFinish listeners start the next step
        comix.HideAndClose();
    });
    comix.onFinish.Add(&context.townManager, next);
    comix.StartTask();
}

UITaskRef Tell(StoryContext context, const std::vector<StoryStep>& steps) {
    return SimpleUITask::New(
        [context = std::move(context), &steps](const SimpleUITask::Finished& finished) { ShowStep(context, steps, 0, finished); });
}

}

UITaskRef TutorialStory::ShowTownStoryTask(StoryContext context, int townId) {
    return townId == TownInfos::secondTownId ? Tell(std::move(context), journey) : SimpleUITask::Empty();
}
UITaskRef TutorialStory::ShowFirstTownStoryTask(StoryContext context) { return Tell(std::move(context), wayBack); }
const TextId0* TutorialStory::IntroOf(int townId) {
    return townId == TownInfos::secondTownId ? &TextId::comix_secondTown_intro1_villageGirl : nullptr;
}
