#pragma once
#include "events/core/EventKind.h"

struct BundleEventMeta;

// The offers that are live events; Offers.cpp registers them.
EventKind PiggyKind();
EventKind GemFeverKind();
EventKind GemRiverKind();
EventKind SegmentOfferKind();

// Returns the kind of an event that sells something. Without a store such an event never begins, whatever the events file says, so that no
// button leads to a price that can't be paid.
EventKind PaidEventKind(std::function<void(BundleEventCtl&, const BundleEventMeta&)> begin, bool onWinScreen = false);
