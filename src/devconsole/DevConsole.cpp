#include "ui/Feature.h"

Feature DevConsoleFeature() { return {}; }
