#include "engine/scene/ComponentFields.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardCounters.h"
#include "ui/rewards/RewardScreens.h"

void AddRewardComponents() {
    ComponentTypes::Add<SimpleRewardItem, IconTextParticle, PrizeFlight, SimpleRewardsScreen, EventStartRewardScreen, BlueBoxRewardsScreen,
                        ChestRewardsPopup, RewardCounter, RewardCounters>();
}
