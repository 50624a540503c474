#include "ui/Feature.h"

Feature RoomsFeature() { return {}; }
