#include "ui/Feature.h"

Feature EventsFeature() { return {}; }
