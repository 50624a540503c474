#include "engine/scene/ComponentFields.h"
#include "tutorial/TutorialMatch3.h"
#include "tutorial/TutorialModule.h"
#include "ui/Feature.h"

Feature TutorialFeature() {
    return {.addComponents = ComponentTypes::Add<LessonShade, LessonPicture, TutorialMatch3, MessageLayer, TutorialOverlay, LessonExecutor>,
            .registerServices = [](App& app) {
                auto lessons = std::make_shared<TutorialModuleImp>(app);
                app.Register<TutorialModule>(lessons);
                app.Register<AdmLessons>(lessons);
            }};
}
