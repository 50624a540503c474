#pragma once
#include "player/rewards/Rewards.h"

enum class EvtType;
struct InAppProduct;

// Gem fever and gem river: chains of gifts, taken strictly in order. Most are free, some are bought, and a few have a box
// besides. How far a player has come in an event is its currentLevel, the index of the next step.
struct OfferStepReward {
    const InAppProduct* inApp = nullptr;               // null: free
    std::vector<Reward> rewards;                       // one to three, or none beside a box
    std::vector<Reward> boxRewards;                    // empty: there is no box

    bool HasBox() const { return !boxRewards.empty(); }
    std::vector<Reward> All() const;                   // as they are granted
};

// Both chains sell the same eight products, each once.
namespace GemFeverGemRiverRewards {

const std::vector<OfferStepReward>& Steps(EvtType chain);                      // gemFever or gemRiver
const OfferStepReward& GetStep(EvtType chain, int index);                      // fails behind the last one
int GetStepIndexByInApp(EvtType chain, const std::string& productId);          // -1: it sells no such thing

}
