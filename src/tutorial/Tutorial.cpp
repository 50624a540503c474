#include "engine/scene/ComponentFields.h"
#include "tutorial/TutorialMatch3.h"
#include "ui/Feature.h"

Feature TutorialFeature() { return {.addComponents = ComponentTypes::Add<LessonShade, TutorialMatch3>}; }
