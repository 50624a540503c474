#pragma once
#include "player/rewards/Rewards.h"

enum class EvtType;
struct InAppProduct;

// Gem fever and gem river: chains of gifts, taken strictly in order. Most are free, some have to be bought, and a few also contain a box.
// The player's progress in an event is its currentLevel, the index of the next step.
struct OfferStepReward {
    const InAppProduct* inApp = nullptr; // null: free
    std::vector<Reward> rewards;         // one to three; may be empty if there is a box
    std::vector<Reward> boxRewards;      // empty: there is no box

    bool HasBox() const { return !boxRewards.empty(); }
    std::vector<Reward> All() const; // rewards and box, in the order in which they are granted
};

// Both chains sell the same eight products, each once.
namespace GemFeverGemRiverRewards {

const std::vector<OfferStepReward>& Steps(EvtType chain);             // gemFever or gemRiver
const OfferStepReward& GetStep(EvtType chain, int index);             // throws if there is no such step
int GetStepIndexByInApp(EvtType chain, const std::string& productId); // −1: the chain doesn't sell it

}
