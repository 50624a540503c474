#pragma once
#include <functional>
#include "player/gamedata/BundleEventMeta.h"
#include "ui/services/Reports.h"

struct App;

// An offer house has a window for each product of a SegmentOfferRow. These functions select the row that fits the player's
// purchases and progress.
namespace SegmentRows {

using Warn = std::function<void(const std::string&)>; // gets the reason why a row is left out; most callers don't need it
inline const Warn silent = [](const std::string&) {};

SegmentOfferPayer GetPayerType(const UserAnalyticsDto& profile, DateTime now, const Warn& warn = silent);
const SegmentOfferRow* Select(const SegmentOffer& offer, int level, const UserAnalyticsDto& profile, DateTime now,
                              const Warn& warn = silent); // null: no row fits
std::string FindFault(const SegmentOfferRow& row);        // why an offer house can't show this row; empty if it can

// Returns the row with the id `keptSegment`, because a house keeps its row once the player has taken a product. If there is no
// such row, returns the one that fits the player's profile; null: no row fits, or the profile isn't known yet.
const SegmentOfferRow* For(const App& app, const BundleEventMeta& meta, const std::string& keptSegment, const Warn& warn = silent);

}
