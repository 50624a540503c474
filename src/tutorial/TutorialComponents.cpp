#include "tutorial/TutorialComponents.h"
#include "engine/scene/ComponentFields.h"
#include "tutorial/TutorialMatch3.h"

void AddTutorialComponentTypes() { ComponentTypes::Add<LessonShade, TutorialMatch3>(); }
