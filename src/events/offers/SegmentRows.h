#pragma once
#include <functional>
#include "player/gamedata/BundleEventMeta.h"
#include "ui/services/Reports.h"

struct App;

// Selects the row of windows that an offer house shows to this player, by what they have spent and how far they have come.
namespace SegmentRows {

using Warn = std::function<void(const std::string&)>;   // gets the reason why a row is left out; most callers don't need it
inline const Warn silent = [](const std::string&) {};

SegmentOfferPayer GetPayerType(const UserAnalyticsDto& profile, DateTime now, const Warn& warn = silent);
const SegmentOfferRow* Select(const SegmentOffer& offer, int level, const UserAnalyticsDto& profile, DateTime now,
                              const Warn& warn = silent);      // null: none fits
std::string FindFault(const SegmentOfferRow& row);      // why an offer house can't show this row; empty if it can

// Returns the row of the first window that was taken, else the one for the current profile; null: none fits, or no profile is known yet.
const SegmentOfferRow* For(const App& app, const BundleEventMeta& meta, const std::string& keptSegment, const Warn& warn = silent);

}
