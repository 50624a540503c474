#pragma once
#include "ui/services/Ads.h"

class Button;
struct App;

// The video ads that a level's screens offer, if AbTestModule::IsShowIgAds allows ads.
namespace VideoAds {
inline constexpr int turnsAddForAds = 2; // moves that the player gets for watching an ad

bool CanWatchForReward(const App& app); // whether this player may watch an ad for a reward
void EnableOnceReady(const App& app, Button& watchBtn);
// Shows an ad if the player may see one. Calls goOn in any case.
void ShowBeforeGoingOn(const App& app, AdInterstitialType type, std::function<void()> goOn);
}
