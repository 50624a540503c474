#pragma once
#include "events/EventKind.h"

// The live events of this folder.
EventKind BraceletKind();
EventKind FirstTryKind();
EventKind LevelOfTheDayKind();
EventKind HappyTimesKind();
