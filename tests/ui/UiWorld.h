#pragma once
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TestWorld.h"
#include "ui/UiComponents.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/tasks/SimpleUITask.h"
#include "ui/tasks/UITaskManager.h"

using Lines = std::vector<std::string>;

// A fresh world in which templates can use the components of src/ui.
struct UiWorld : TestWorld {
    UiWorld() { AddUiComponentTypes(); }
};
