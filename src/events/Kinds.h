#pragma once
#include "events/core/EventKind.h"

// The kinds of events that this folder implements.
EventKind BraceletKind();
EventKind FirstTryKind();
EventKind LevelOfTheDayKind();
EventKind HappyTimesKind();
