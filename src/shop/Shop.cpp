#include "ui/Feature.h"

Feature ShopFeature() { return {}; }
