#include "engine/scene/ComponentFields.h"
#include "tutorial/TutorialMatch3.h"
#include "tutorial/TutorialModule.h"
#include "ui/Feature.h"

Feature TutorialFeature() {
    return {.addComponents = ComponentTypes::Add<LessonShade, LessonPicture, TutorialMatch3, MessageLayer, TutorialOverlay, LessonExecutor>,
            .plugIn = [](App& app) {
                auto lessons = std::make_shared<TutorialModuleImp>(app);
                app.Plug<TutorialModule>(lessons);
                app.Plug<AdmLessons>(lessons);
            }};
}
