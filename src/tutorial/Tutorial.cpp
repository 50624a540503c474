#include "engine/scene/ComponentFields.h"
#include "tutorial/TutorialMatch3.h"
#include "tutorial/TutorialModule.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Flow.h"

Feature TutorialFeature() {
    return {.addComponents = ComponentTypes::Add<LessonShade, LessonPicture, TutorialMatch3, HighlightElementId, TutorialOverlay, LessonExecutor>,
            .plugIn = [](App& app) {
                auto lessons = std::make_shared<TutorialModuleImp>();
                app.Plug<TutorialModule>(lessons);
                app.Plug<AdmLessons>(lessons);
            }};
}
