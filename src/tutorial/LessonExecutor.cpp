#include "tutorial/LessonExecutor.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"
#include "tutorial/TutorialModule.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/screens/UiBase.h"

using enum TutorialTriggerId;

static const Log logger = Log::create<LessonExecutor>();

void LessonExecutor::Info(const std::string& what) const {
    logger.info(fmt::format("lessonId: {} - {}", EnumName(lesson->lessonId), what));
}

void LessonExecutor::Initialize(App& newApp, TutorialModuleImp& newModule, std::shared_ptr<TutorialLesson> newLesson) {
    app = &newApp;
    module = &newModule;
    lesson = std::move(newLesson);
    // The lesson is on the same plane as the other screens, so that highlighted elements can be drawn above the shade.
    object->Need<Canvas>().SetCamera(UiManager::GetCamera(), Constants::UiCameraDistance);
}
void LessonExecutor::StartLesson() {
    Info("STARTED");
    GameCore::Instance().HintManager.HideHint();
    if (CanSwitchToNextStep()) SwitchToNextStep("START");
    else LogWaiting();
}

// ---- from step to step

bool LessonExecutor::CanSwitchToNextStep(std::optional<TutorialTriggerId> trigger) const {
    const StepInfo* next = NextStep();
    return !isOver && !currStepInfo && next && next->triggerId == trigger && (!next->triggerPredicate || next->triggerPredicate(*app));
}
void LessonExecutor::SwitchToNextStep(std::string_view from, std::any capturedData) {
    Info(fmt::format("STEP ACTIVATION FROM {}", from));
    currStepInfo = NextStep();
    const size_t stepIdx = nextStepIdx++;
    Start(RunStep(*currStepInfo, stepIdx, std::move(capturedData)));
}

// Runs one step. If that fails, stops the lesson, so that its shade doesn't stay over the screen.
Task<> LessonExecutor::RunStep(const StepInfo& step, size_t stepIdx, std::any capturedData) {
    try {
        if (step.preAction) step.preAction(*app, capturedData);
        if (step.activationDelaySec > 0) co_await Seconds(step.activationDelaySec);
        if (step.overlayOptions) {
            Info(fmt::format("SHOW OVERLAY - stepIdx:{}", stepIdx));
            co_await overlay->Show(*step.overlayOptions);
        }
        currStepInfo = nullptr;
        if (step.postAction) {
            Info(fmt::format("{} ACTION - stepIdx:{}", step.overlayOptions ? "POST" : "IMMEDIATELY", stepIdx));
            step.postAction(*app);
        }
        OnStepFinished();
    } catch (const CancelledError&) {
        throw;
    } catch (...) {
        logger.error(fmt::format("lessonId: {} - stepIdx:{}", EnumName(lesson->lessonId), stepIdx), std::current_exception());
        module->StopLesson();
    }
}
void LessonExecutor::OnStepFinished() {
    if (isOver) return;
    if (!NextStep()) return Finish();
    if (CanSwitchToNextStep()) return SwitchToNextStep("STEP FINISHED");
    LogWaiting();
    // The player can play until the next step begins. So the trick buttons, which were hidden for the speaker, are shown again.
    // If the next step only waits until the board is stable, it begins so soon that the buttons stay hidden.
    if (NextStep()->triggerId != onMatch3GridStable) UIEventManager::OnEvent(Match3TutorUnloaded());
}
void LessonExecutor::LogWaiting() const {
    const auto trigger = NextStep()->triggerId;
    Info(trigger ? fmt::format("WAIT TRIGGER - triggerId:{}, nextStepIdx:{}", EnumName(*trigger), nextStepIdx)
                 : fmt::format("WAIT PREDICATE - nextStepIdx:{}", nextStepIdx));
}

void LessonExecutor::OnUpdate() {
    if (!lesson || isOver) return;
    try {
        if (CanSwitchToNextStep()) SwitchToNextStep("UPDATE");
    } catch (...) {
        logger.error("LessonExecutor update handling error:", std::current_exception());
        module->StopLesson();
    }
}

void LessonExecutor::OnTrigger(const TutorialTriggerEvent& event) {
    const TutorialTriggerId trigger = event.triggerId;
    // The lesson already shows a move, so the game's own hint isn't needed.
    if (trigger == onHintShown && overlay->IsVisible()) return GameCore::Instance().HintManager.HideHint();
    const StepInfo* next = NextStep();
    const bool isAwaited = next && next->triggerId == trigger;
    if (lesson->preCompleteTriggers.contains(trigger) && !isAwaited) return Finish();
    if (lesson->interruptTriggers.contains(trigger)) return module->StopLesson();
    const bool isLevelOver = trigger == onWin || trigger == onExit || trigger == onDefeat;
    if (CanSwitchToNextStep(trigger)) {
        if (isLevelOver) DrawAbovePopups();
        Info(fmt::format("TRIGGERED - triggerId:{}", EnumName(trigger)));
        SwitchToNextStep("TRIGGER", event.capturedData);
    } else if (isLevelOver) {
        module->StopLesson(); // a lesson ends with its level, unless its next step waits for the level's end
    } else if (overlay->EndsWithMove()) {
        // This event ends the step, but the next step waits for a different event. The overlay is hidden until then.
        overlay->Hide();
    }
}

// For a step that begins when the level has ended: draws the lesson above the popups that open then.
void LessonExecutor::DrawAbovePopups() {
    auto& canvas = object->Need<Canvas>();
    canvas.mode = Canvas::Mode::onTop;
    canvas.sortingOrder = CanvasSortOrder::popup + 1;
}

// ---- the end

void LessonExecutor::Finish() {
    Info(fmt::format("FINISHED - nextStepIdx:{}", nextStepIdx));
    Leave();
    module->OnLessonFinished();
}
void LessonExecutor::Stop() {
    Info(fmt::format("INTERRUPTED - nextStepIdx:{}", nextStepIdx));
    Leave();
}
void LessonExecutor::Leave() {
    if (currStepInfo) Info(fmt::format("SKIP {} - stepIdx:{}", overlay->IsVisible() ? "POST ACTION" : "ACTIVATION", nextStepIdx - 1));
    isOver = true;
    StopAll();
    overlay->Hide();
    UIEventManager::OnEvent(Match3TutorUnloaded());
    object->Destroy(0.2f);
}
