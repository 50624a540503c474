#pragma once
#include "events/EventKind.h"

struct BundleEventMeta;

// The offers that are live events; Offers.cpp registers them.
EventKind PiggyKind();
EventKind GemFeverKind();
EventKind GemRiverKind();
EventKind SegmentOfferKind();

// An event that sells something. Without a store it never begins, whatever the events file says: nothing may lead to a price that nobody
// can pay.
EventKind SoldEvent(std::function<void(BundleEventCtl&, const BundleEventMeta&)> begin, bool onWinScreen = false);
