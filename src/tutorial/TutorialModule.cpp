#include "tutorial/TutorialModule.h"
#include "engine/files/Preferences.h"
#include "foundation/Log.h"

static const Log logger = Log::create<TutorialModuleImp>(), executorLogger = Log::create<LessonExecutor>();

// The events of the board that a lesson can wait for.
static constexpr std::pair<Match3Event::Kind, TutorialTriggerId> triggers[] = {
    {Match3Event::OnMoveMade, TutorialTriggerId::onMoveMade},
    {Match3Event::OnGridStable, TutorialTriggerId::onMatch3GridStable},
    {Match3Event::TutorSwitchWaitingForStable, TutorialTriggerId::startWaitingForStable},
    {Match3Event::TutorSingleClick, TutorialTriggerId::singleClick},
    {Match3Event::TutorDoubleClick, TutorialTriggerId::doubleClick},
    {Match3Event::TutorSwitchInstantly, TutorialTriggerId::tutorSwitchInstantly},
    {Match3Event::TutorSwapBack, TutorialTriggerId::swapBack},
    {Match3Event::OnHintShown, TutorialTriggerId::onHintShown},
    {Match3Event::TrickUsed, TutorialTriggerId::trickUsed},
    {Match3Event::TrickClicked, TutorialTriggerId::trickClicked},
    {Match3Event::WinStored, TutorialTriggerId::onWin},
    {Match3Event::OnExit, TutorialTriggerId::onExit},
    {Match3Event::OnDefeat, TutorialTriggerId::onDefeat}};

TutorialModuleImp::TutorialModuleImp(App& app) : app(app) {
    Match3EventManager::OnEventAction.Add(this, [](const Match3Event& event) {
        const auto row = std::ranges::find(triggers, event.kind, &std::pair<Match3Event::Kind, TutorialTriggerId>::first);
        if (row != std::end(triggers)) TutorialTriggerEvent::Fire(row->second);
    });
    GameEvents<TutorialStartTriggerEvent>::handlers.Add(this, [this](auto& event) { OnTutorialStartTriggerEvent(event); });
    GameEvents<TutorialTriggerEvent>::handlers.Add(this, [this](auto& event) { OnTutorialTriggerEvent(event); });
}

bool TutorialModuleImp::AutoStartEnabled() const { return Preferences::GetInt(autoStartEnabledKey, 1) == 1; }
void TutorialModuleImp::SetAutoStartEnabled(bool isEnabled) { Preferences::Set(autoStartEnabledKey, isEnabled ? 1 : 0); }
std::optional<LessonStartTriggerEvent> TutorialModuleImp::CurrentLessonStartTrigger() const {
    return executor ? std::optional(executor->Lesson().lessonContext.startTriggerEvent) : std::nullopt;
}

// ---- start

bool TutorialModuleImp::IsLessonAvailable(LessonId lessonId, LessonStartTriggerEvent trigger) const {
    const LessonMeta* meta = LessonsMeta::Find(lessonId);
    return meta && meta->condition.IsAvailable(app, trigger);
}
bool TutorialModuleImp::TryStartTutorial(LessonStartTriggerEvent trigger, const LessonStartContext& ctx) {
    if (!ctx.useAdmSetup || IsBusy() || !AutoStartEnabled()) return false;
    for (auto& meta : LessonsMeta::All()) {
        if (!IsLessonAvailable(meta.lessonId, trigger)) continue;
        StartLesson(meta.lessonId, ctx);
        return true;
    }
    return false;
}
void TutorialModuleImp::StartLesson(LessonId lessonId, LessonStartContext ctx) {
    auto lesson = LessonsMeta::CreateTutorialLessonById(lessonId, std::move(ctx));
    if (!lesson->lessonContext.useAdmSetup) return StartLesson(std::move(lesson));
    lesson->AdmSetup(app);
    waiting = std::move(lesson);
}
void TutorialModuleImp::StartLesson(std::shared_ptr<TutorialLesson> lesson) {
    try {
        if (IsBusy()) logger.warn(fmt::format("Interrupting another active lesson: {}.", EnumName(CurrentLessonId())));
        StopLesson();
        logger.info(fmt::format("Start lesson: {}.", EnumName(lesson->lessonId)));
        if (lesson->stepInfos.empty()) throw OutOfRangeError("The lesson has no steps");
        executor = Templates::Create<LessonExecutor>();
        executor->Initialize(app, *this, lesson);
        GameEvents<TutorialLessonPreStartEvent>::Fire(TutorialLessonPreStartEvent(*lesson));
        if (executor) executor->StartLesson();
    } catch (...) {
        logger.error("StartLesson error:", std::current_exception());
        StopLesson();
    }
}

// ---- end

void TutorialModuleImp::StopLesson() {
    if (auto running = std::exchange(executor, nullptr)) running->Stop();
}
void TutorialModuleImp::OnLessonFinished() {
    auto finished = std::exchange(executor, nullptr);
    if (!finished) return;
    TutorialLesson& lesson = finished->Lesson();
    GameEvents<TutorialLessonFinishedEvent>::Fire(TutorialLessonFinishedEvent(lesson));
    lesson.OnPostAction(app);
    if (lesson.lessonContext.onPostAction) lesson.lessonContext.onPostAction(app);
}

// ---- events in a level

void TutorialModuleImp::OnTutorialStartTriggerEvent(const TutorialStartTriggerEvent& event) {
    executorLogger.info(fmt::format("TutorialStartTriggerEvent triggerId: {}, tutorialAutoStartEnabled: {}", EnumName(event.triggerId),
                                    AutoStartEnabled() ? "True" : "False"));
    // A waiting lesson starts at this event if its own level is open. Otherwise it is dropped.
    auto lesson = std::exchange(waiting, nullptr);
    TryStartTutorial(event.triggerId, event.ctx);
    if (lesson && LessonsMeta::Find(lesson->lessonId)->condition.IsLevelMatch()) StartLesson(std::move(lesson));
}
void TutorialModuleImp::OnTutorialTriggerEvent(const TutorialTriggerEvent& event) {
    executorLogger.info(fmt::format("TutorialTriggerEvent triggerId: {}", EnumName(event.triggerId)));
    if (!executor) return;
    try {
        executor->OnTrigger(event);
    } catch (...) {
        logger.error(fmt::format("OnTutorialTriggerEvent triggerId: {} handling error:", EnumName(event.triggerId)),
                     std::current_exception());
        StopLesson(); // otherwise the lesson's shade would stay over the screen
    }
}

// ---- the developers' console

std::vector<std::string> TutorialModuleImp::Lessons() const {
    std::vector<std::string> names;
    for (auto& meta : LessonsMeta::All()) names.push_back(EnumName(meta.lessonId));
    return names;
}
void TutorialModuleImp::AdmStartCustomLevelLesson(const std::string& lessonId) {
    StartLesson(EnumValue<LessonId>(lessonId).value_or(LessonId::none), {.useAdmSetup = true});
}
