#pragma once
#include <string>

// In a social network several accounts may play in one browser. The data folder holds what belongs to the one that plays; what
// belongs to another one waits in a folder of its own until that one is back.
namespace AccountFiles {
inline constexpr const char *personalOffers = "duvade-offers.json", *offerClicks = "offer-clicks.json"; // src/events/offers writes them

void PutAway(const std::string& dataFolder, const std::string& account);
void TakeBack(const std::string& dataFolder, const std::string& account);
}
