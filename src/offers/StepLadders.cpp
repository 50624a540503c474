#include "offers/StepLadders.h"
#include "foundation/EvtType.h"
#include "player/rewards/RewardLists.h"
#include "shop/Products.h"

struct StepRow {
    const InAppProduct* inApp; // null: free
    const char *rewards, *box = "";
};

static const StepRow feverRows[] = {
    {nullptr, "pick: 1"},
    {nullptr, "coin: 100"},
    {nullptr, "", "coin: 100, rocket: 1, bomb: 1, rainbow: 1"},
    {&InAppProducts::zqGemFevRiv3, "pick: 1, coin: 3000, bomb: 1"},
    {nullptr, "", "coin: 200, rocket: 2, bomb: 2, rainbow: 2"},
    {nullptr, "pick: 1, hammer: 1, hand: 1"},
    {&InAppProducts::zqGemFevRiv6, "coin: 4000, bomb: 2", "pick: 1, hammer: 1, hand: 1"},
    {nullptr, "", "rocket: 1, bomb: 1, rainbow: 1, hand: 1"},
    {nullptr, "pick: 2, hammer: 2, hand: 2"},
    {&InAppProducts::zqGemFevRiv8, "pick: 2, coin: 5000, bomb: 2"},
    {nullptr, "unlimitedLives: 1800, hammer: 2, hand: 2"},
    {nullptr, "unlim-rocket: 1800, unlim-bomb: 1800, unlim-rainbow: 1800"},
    {&InAppProducts::zqGemFevRiv16, "coin: 5000, hammer: 3, hand: 3"},
    {nullptr, "coin: 5000, rocket: 3, bomb: 3"},
    {nullptr, "pick: 3, hand: 3", "coin: 500, rocket: 3, bomb: 3, rainbow: 3"},
    {&InAppProducts::zqGemFevRiv22, "coin: 5000, hammer: 3, unlim-bomb: 3600"},
    {nullptr, "coin: 5000, hammer: 3, unlim-rocket: 3600"},
    {nullptr, "coin: 5000, unlimitedLives: 3600, unlim-rainbow: 3600"},
    {&InAppProducts::zqGemFevRiv32, "coin: 8000, pick: 5, hand: 5"},
    {nullptr, "coin: 8000, pick: 5, hammer: 5"},
    {nullptr, "coin: 8000, rocket: 5, bomb: 5"},
    {&InAppProducts::zqGemFevRiv55, "coin: 15000, hammer: 10, rainbow: 10"},
    {nullptr, "coin: 15000, pick: 10, bomb: 10"},
    {nullptr, "coin: 15000, hammer: 10, rocket: 10"},
    {&InAppProducts::zqGemFevRiv110, "unlimitedLives: 43200, coin: 35000, unlim-bomb: 86400"},
    {nullptr, "coin: 35000, pick: 12, unlim-rocket: 86400"},
    {nullptr, "coin: 35000, unlim-rainbow: 86400", "coin: 2000, pick: 12, hand: 12, hammer: 12"},
};

static const StepRow riverRows[] = {
    {nullptr, "pick: 1"},
    {nullptr, "coin: 100"},
    {nullptr, "", "coin: 100, rocket: 1, bomb: 1, rainbow: 1"},
    {&InAppProducts::zqGemFevRiv3, "pick: 1, coin: 3000, bomb: 1"},
    {nullptr, "coin: 200"},
    {nullptr, "hammer: 1"},
    {nullptr, "rocket: 2, bomb: 2, rainbow: 2"},
    {nullptr, "hammer: 1"},
    {nullptr, "hand: 1"},
    {&InAppProducts::zqGemFevRiv6, "bomb: 2, coin: 4000", "pick: 1, hammer: 1, hand: 1"},
    {nullptr, "rocket: 1, bomb: 1, rainbow: 1"},
    {nullptr, "pick: 2"},
    {nullptr, "hammer: 2"},
    {nullptr, "hand: 1"},
    {nullptr, "hammer: 2"},
    {&InAppProducts::zqGemFevRiv8, "coin: 5000, pick: 2, bomb: 2"},
    {nullptr, "unlimitedLives: 900, hammer: 2, hand: 2"},
    {nullptr, "unlim-bomb: 1800"},
    {nullptr, "unlim-rocket: 1800"},
    {nullptr, "unlim-rainbow: 1800"},
    {nullptr, "unlimitedLives: 900"},
    {&InAppProducts::zqGemFevRiv16, "coin: 5000, hammer: 3, hand: 3"},
    {nullptr, "coin: 3500"},
    {nullptr, "pick: 3"},
    {nullptr, "coin: 1500, rocket: 3, bomb: 3"},
    {nullptr, "", "coin: 500, rocket: 3, bomb: 3, rainbow: 3"},
    {nullptr, "hand: 3"},
    {&InAppProducts::zqGemFevRiv22, "coin: 5000, hammer: 3, unlim-bomb: 3600"},
    {nullptr, "coin: 4000"},
    {nullptr, "unlim-rainbow: 3600"},
    {nullptr, "coin: 3000"},
    {nullptr, "unlimitedLives: 3600"},
    {nullptr, "coin: 2000, unlim-rocket: 3600, hammer: 3"},
    {&InAppProducts::zqGemFevRiv32, "coin: 8000, hand: 5, pick: 5"},
    {nullptr, "coin: 7500"},
    {nullptr, "coin: 6000"},
    {nullptr, "bomb: 5"},
    {nullptr, "coin: 2500, hammer: 5, hand: 5"},
    {nullptr, "rocket: 5"},
    {&InAppProducts::zqGemFevRiv55, "coin: 15000, hammer: 10, rainbow: 10"},
    {nullptr, "coin: 12500"},
    {nullptr, "coin: 10000"},
    {nullptr, "hammer: 10"},
    {nullptr, "rocket: 10"},
    {nullptr, "coin: 7500, hammer: 10, bomb: 10"},
    {&InAppProducts::zqGemFevRiv110, "coin: 35000, unlimitedLives: 43200, unlim-bomb: 86400"},
    {nullptr, "coin: 30000"},
    {nullptr, "coin: 25000"},
    {nullptr, "unlim-rainbow: 86400"},
    {nullptr, "coin: 15000, unlim-rocket: 86400, pick: 12"},
    {nullptr, "", "coin: 2000, pick: 12, hammer: 12, hand: 12"},
};

static std::vector<OfferStepReward> Read(std::span<const StepRow> rows) {
    std::vector<OfferStepReward> steps;
    for (auto& row : rows)
        steps.push_back({row.inApp, RewardUtils::ParseFromString(row.rewards).GetSimpleRewards(),
                         RewardUtils::ParseFromString(row.box).GetSimpleRewards()});
    return steps;
}

std::vector<Reward> OfferStepReward::All() const {
    std::vector<Reward> all = rewards;
    all.insert(all.end(), boxRewards.begin(), boxRewards.end());
    return all;
}

const std::vector<OfferStepReward>& GemFeverGemRiverRewards::Steps(EvtType chain) {
    static const std::vector<OfferStepReward> fever = Read(feverRows), river = Read(riverRows);
    return chain == EvtType::gemRiver ? river : fever;
}
const OfferStepReward& GemFeverGemRiverRewards::GetStep(EvtType chain, int index) {
    const auto& steps = Steps(chain);
    if (index < 0 || index >= static_cast<int>(steps.size())) throw OutOfRangeError(fmt::format("Doesn't have reward for {} step", index));
    return steps[static_cast<size_t>(index)];
}
int GemFeverGemRiverRewards::GetStepIndexByInApp(EvtType chain, const std::string& productId) {
    const auto& steps = Steps(chain);
    const auto sold = std::ranges::find_if(steps, [&](auto& step) { return step.inApp && step.inApp->productId == productId; });
    return sold == steps.end() ? -1 : static_cast<int>(sold - steps.begin());
}
