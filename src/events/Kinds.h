#pragma once
#include "events/EventKind.h"

// The kinds of events that this folder implements.
EventKind BraceletKind();
EventKind FirstTryKind();
EventKind LevelOfTheDayKind();
EventKind HappyTimesKind();
