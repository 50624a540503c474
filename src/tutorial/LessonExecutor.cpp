#include "tutorial/LessonExecutor.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/screens/UiBase.h"

static const Log logger = Log::create<LessonExecutor>();

void LessonExecutor::StartLesson(App& newApp, GameCore& newCore, TutorialLesson newLesson) {
    app = &newApp, core = &newCore, lesson = std::move(newLesson);
    object->Need<Canvas>().SetCamera(UiManager::GetCamera(), Constants::UiCameraDistance);
    logger.info(fmt::format("lessonId: {} - STARTED", lesson.lessonId));
    Match3EventManager::OnEventAction.Add(this, [this](const Match3Event& event) { OnTrigger(event.kind); });
    core->HintManager.HideHint();
    Start(Run());
}

// An error must not leave the shade over the screen.
Task<> LessonExecutor::Run() {
    try {
        co_await RunSteps();
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception& error) {
        logger.error(fmt::format("lessonId: {} - {}", lesson.lessonId, error.what()));
    }
    End("FINISHED");
}

Task<> LessonExecutor::RunSteps() {
    while (nextStepIdx < lesson.stepInfos.size()) {
        const TutorialLesson::StepInfo& step = lesson.stepInfos[nextStepIdx];
        if (step.triggerId) {
            logger.info(fmt::format("lessonId: {} - WAIT TRIGGER - nextStepIdx:{}", lesson.lessonId, nextStepIdx));
            activation = {};
            isWaiting = true;
            co_await activation.Get();
            isWaiting = false;
        } else if (!IsDue(step)) {
            co_await Until([&] { return IsDue(step); });
        }
        ++nextStepIdx;
        if (step.preAction) step.preAction(*app);
        if (step.activationDelaySec > 0) co_await Seconds(step.activationDelaySec);
        if (step.overlayOptions) co_await overlay->Show(core->Grid, *step.overlayOptions);
        if (step.postAction) step.postAction(*app);
    }
}

void LessonExecutor::OnTrigger(TutorialLesson::TriggerId trigger) {
    switch (trigger) {
    case Match3Event::OnHintShown: return core->HintManager.HideHint();         // one teacher is enough
    case Match3Event::OnWin:
    case Match3Event::OnExit:
    case Match3Event::OnDefeat: return End("INTERRUPTED");
    case Match3Event::OnMoveMade:
    case Match3Event::OnGridStable:
    case Match3Event::TutorSwitchWaitingForStable:
    case Match3Event::TutorSingleClick:
    case Match3Event::TutorDoubleClick:
    case Match3Event::TutorSwitchInstantly:
    case Match3Event::TutorSwapBack:
    case Match3Event::TrickUsed:
    case Match3Event::TrickClicked: break;
    default: return;                                    // nothing that the player does
    }
    const TutorialLesson::StepInfo* next = nextStepIdx < lesson.stepInfos.size() ? &lesson.stepInfos[nextStepIdx] : nullptr;
    const bool isAwaited = next && next->triggerId == trigger;
    const bool activates = isWaiting && isAwaited && IsDue(*next);          // what ends one step doesn't begin the next
    if (overlay->EndsWithMove()) overlay->Hide();
    if (lesson.preCompleteTriggers.contains(trigger) && !isAwaited) return End("FINISHED");
    if (lesson.interruptTriggers.contains(trigger)) return End("INTERRUPTED");
    if (activates) CompletionSource<>(activation).Set();
}

void LessonExecutor::End(const std::string& how) {
    logger.info(fmt::format("lessonId: {} - {} - nextStepIdx:{}", lesson.lessonId, how, nextStepIdx));
    Match3EventManager::OnEventAction.RemoveAll(this);
    UIEventManager::OnEvent(Match3TutorUnloaded());
    StopAll();
    overlay->Hide();
    overlay->picture->object->Need<CanvasGroup>().blocksRaycasts = false;
    object->Destroy(0.2f);
}
