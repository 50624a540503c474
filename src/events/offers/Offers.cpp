#include "ui/Feature.h"

Feature OffersFeature() { return {}; }
