#include "ui/Feature.h"

Feature SocialFeature() { return {}; }
