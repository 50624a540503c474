#include "commands/families/Bonuses.h"
#include "foundation/Requirements.h"

TransferRewardsCommand::TransferRewardsCommand(std::vector<Reward> rewards, StatRewardType rewardType, std::optional<int> rewardTier)
    : rewards(std::move(rewards)),
      rewardType(rewardType),
      rewardTier(rewardTier) {
    Requirements::Require(!this->rewards.empty(), "No rewards for TransferRewardsCommand");
}

void WheelOfFortuneProgressIncCommand::Execute(CommandContext&, Player& player) const {
    PlayerWheelOfFortune& wheel = player.wheelOfFortune;
    ++wheel.progress;
    if (!isPayer) {
        wheel.payerLastSpinTime.reset();
        wheel.payerSpinCountLastDay = 0;
        return;
    }
    bool sameDay = wheel.payerLastSpinTime && wheel.payerLastSpinTime->Date() == now.Date();
    wheel.payerSpinCountLastDay = sameDay ? wheel.payerSpinCountLastDay + 1 : 1;
    wheel.payerLastSpinTime = now;
}

void SetLastVisitTimeCommand::Execute(CommandContext&, Player& player) const {
    if (player.lastVisitActionDate != 0 && currentTime - player.lastVisitActionDate >= Player::returnRewardTimeMs)
        player.returnGift.needReward = true;
    player.lastVisitActionDate = currentTime;
    player.lives.PullBackRefill(currentTime / 1000);
}
