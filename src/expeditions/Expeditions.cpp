#include "ui/Feature.h"

Feature ExpeditionsFeature() { return {}; }
