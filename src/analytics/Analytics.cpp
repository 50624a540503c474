#include "ui/Feature.h"

Feature AnalyticsFeature() { return {}; }
