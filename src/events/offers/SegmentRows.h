#pragma once
#include <functional>
#include "player/gamedata/BundleEventMeta.h"
#include "ui/services/Reports.h"

struct App;

// Which row of a house this player is offered: by what they have spent, and how far they have come.
namespace SegmentRows {

using Warn = std::function<void(const std::string&)>;   // hears why a row is left out. Rows are chosen often, and few want to know
inline const Warn silent = [](const std::string&) {};

SegmentOfferPayer GetPayerType(const UserAnalyticsDto& profile, DateTime now, const Warn& warn = silent);
const SegmentOfferRow* Select(const SegmentOffer& offer, int level, const UserAnalyticsDto& profile, DateTime now,
                              const Warn& warn = silent);      // null: none fits
std::string FindFault(const SegmentOfferRow& row);      // why the house can't show it; empty: it can

// The row of the first window that was taken, else the one for today's profile; null: none, or the profile isn't known yet.
const SegmentOfferRow* For(const App& app, const BundleEventMeta& meta, const std::string& keptSegment, const Warn& warn = silent);

}
