#pragma once
#include "ui/services/Ads.h"

class Button;
struct App;

// The films that a level's screens offer, while AbTestModule::IsShowIgAds lets them.
namespace Films {
inline constexpr int turnsAddForAds = 2;                // moves

bool CanEarn(const App& app);                           // may this player watch one for a reward?
void EnableOnceReady(const App& app, Button& watchBtn);
// To who may see one. It goes on in any case.
void ShowBeforeGoingOn(const App& app, AdInterstitialType type, std::function<void()> goOn);
}
