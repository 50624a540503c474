#include "ui/Feature.h"

Feature CompetitionsFeature() { return {}; }
