#pragma once
#include <string>

// In a social network, several accounts may play in the same browser. The data folder holds the files of the account that is
// playing. Those of each other account are kept in a folder of their own until that account plays again.
namespace AccountFiles {
inline constexpr const char *personalOffers = "duvade-offers.json", *offerClicks = "offer-clicks.json"; // src/offers writes them

void PutAway(const std::string& dataFolder, const std::string& account);
void TakeBack(const std::string& dataFolder, const std::string& account);
}
