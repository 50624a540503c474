#pragma once
#include "events/EventKind.h"

struct BundleEventMeta;

// The live events of this folder.
EventKind BraceletKind();
EventKind FirstTryKind();
EventKind LevelOfTheDayKind();
EventKind HappyTimesKind();

const BundleEventMeta& Newest(const App& app, const BundleEventMeta& meta);            // as the events file has it now
