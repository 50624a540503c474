#include "tutorial/TutorialLesson.h"
#include "foundation/Log.h"
#include "match3/board/GameCore.h"
#include "ui/App.h"
#include "ui/services/Flow.h"

static const Log logger = Log::create<TutorialLesson>();

void TutorialLesson::Step(StepInfo step) {
    if (!stepInfos.empty() && stepInfos.back().triggerId && preCompleteTriggers.contains(*stepInfos.back().triggerId))
        return logger.warn(fmt::format("Steps in lesson {} are not reachable after step {}!", EnumName(lessonId), stepInfos.size()));
    stepInfos.push_back(std::move(step));
}
void TutorialLesson::LoadMatch3Level(App& app, int levelNum) {
    app.flow->PlayLevel(StartLevel(app.levels->GetLevelStructure(levelNum), 0, Match3GameReason::Common));
}

bool LessonCondition::IsLevelMatch() const {
    return !level || (GameCore::IsMatch3() && GameCore::Instance().LevelStructure.LevelId == *level);
}
bool LessonCondition::IsAvailable(App& app, LessonStartTriggerEvent startTriggerEvent) const {
    return IsLevelMatch() && (!lessonStartEvent || *lessonStartEvent == startTriggerEvent) && (!customCondition || customCondition(app));
}

// ---- the lessons

namespace {

using Options = TutorialOverlayOptions;

struct TutorialLesson_01_FirstLevel : TutorialLesson {
    explicit TutorialLesson_01_FirstLevel(LessonStartContext ctx) : TutorialLesson(LessonId::tutorialLesson_01_FirstLevel, std::move(ctx)) {
        Step({.overlayOptions = Options{.message = LocalizedTextData("tutor.lvl1.steps0.text.message"),
                                        .exitRule = Options::ExitRule::successInteractWithMatch3,
                                        .match3Options = {
                                            .points = {{5, 3}, {5, 2}, {4, 3}, {5, 4}},
                                            .hintHandPos = {5, 3},
                                            .hintHandType = Options::HintType::swipeLeft,
                                            .useScreenBlocker = true,
                                        }}});
        Step({.triggerId = TutorialTriggerId::onMatch3GridStable,
              .overlayOptions = Options{.message = LocalizedTextData("tutor.lvl1.steps1.text.message")}});
    }
    void AdmSetup(App& app) override { LoadMatch3Level(app, 1); }
};

template<class Lesson> std::shared_ptr<TutorialLesson> New(LessonStartContext ctx) { return std::make_shared<Lesson>(std::move(ctx)); }

}

const std::vector<LessonMeta>& LessonsMeta::All() {
    static const std::vector<LessonMeta> metas = {{
        LessonId::tutorialLesson_01_FirstLevel,
        New<TutorialLesson_01_FirstLevel>,
        {.lessonStartEvent = LessonStartTriggerEvent::levelStart, .level = 1},
    }};
    return metas;
}
const LessonMeta* LessonsMeta::Find(LessonId lessonId) {
    auto found = std::ranges::find(All(), lessonId, &LessonMeta::lessonId);
    return found == All().end() ? nullptr : &*found;
}
std::shared_ptr<TutorialLesson> LessonsMeta::CreateTutorialLessonById(LessonId lessonId, LessonStartContext ctx) {
    const LessonMeta* meta = Find(lessonId);
    if (!meta) throw OutOfRangeError(fmt::format("Cant create lesson with id {}", EnumName(lessonId)));
    return meta->create(std::move(ctx));
}
