#include "tutorial/TutorialModule.h"
#include "match3/board/GameStatistics.h"
#include "ui/App.h"
#include "ui/services/Flow.h"

using Options = TutorialOverlayOptions;

static const std::map<int, TutorialLesson>& Lessons() {
    static const std::map<int, TutorialLesson> lessons = {
        {1, {.lessonId = "tutorialLesson_01_FirstLevel", .level = 1, .stepInfos = {
            {.overlayOptions = Options{.message = "tutor.lvl1.steps0.text.message", .exitRule = Options::ExitRule::successInteractWithMatch3,
                                       .points = {{5, 3}, {5, 2}, {4, 3}, {5, 4}}, .hintHandType = Options::HintType::swipeLeft, .hintHandPos = {5, 3}}},
            {.triggerId = Match3Event::OnGridStable, .overlayOptions = Options{.message = "tutor.lvl1.steps1.text.message"}}}}}};
    return lessons;
}

void TutorialModuleImp::AdmStartCustomLevelLesson(App& app, int lessonId) {
    auto found = Lessons().find(lessonId);
    if (found == Lessons().end()) throw ArgumentError(fmt::format("Cant create lesson with id {}", lessonId));
    waiting = found->second;
    app.flow->PlayLevel(StartLevel(app.levels->GetLevelStructure(waiting->level), 0, Match3GameReason::Common));
}

bool TutorialModuleImp::StartLesson(App& app, GameCore& core) {
    const std::optional<TutorialLesson> lesson = std::exchange(waiting, {});
    if (!lesson || core.LevelStructure.LevelId != lesson->level) return false;
    Templates::Create<LessonExecutor>().StartLesson(app, core, *lesson);
    return true;
}
