#include "ui/Feature.h"

Feature LevelEditorFeature() { return {}; }
