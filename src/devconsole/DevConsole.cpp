#include "devconsole/Match3CheatUi.h"
#include "devconsole/Match3ReplayUI.h"
#include "ui/Feature.h"

Feature DevConsoleFeature() {
    return {.addComponents = ComponentTypes::Add<Match3CheatUi, Match3ReplayUI, Match3ReplaySlot>};
}
