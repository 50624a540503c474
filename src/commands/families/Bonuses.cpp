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

// Called when the device's date has been set back. If it was ahead, the next gift from a link would be far away, and a room that ran out
// would be lost. But the old date may have been right, and the new one wrong. So this never changes when a room began: the room would be
// over as soon as the date is right again.
static void CorrectTimes(Player& player, DateTime now) {
    if (auto& received = player.giftLink.received1TimeMillis) received = std::min(*received, now.ToUnixMillis());
    for (PlayerRoomDecor& room : player.roomDecors.rooms) {
        const bool isItsWeek = room.activated <= now && now < room.GetEndTime();
        if (isItsWeek && room.state == RoomDecorState::endedTimeout) room.state = RoomDecorState::active;
    }
}

// Shortens unlimited lives and items that were won while the date was ahead, because they would last until that date. Called at the first
// visit of each day, and not as soon as the date is set back: if the new date is the wrong one, the player would lose them.
static void ShortenUnlimited(Player& player, DateTime now) {
    const auto limit = [latest = (now + TimeSpan::FromDays(30)).ToUnixSeconds()](int64_t& end) { end = std::min(end, latest); };
    limit(player.lives.unlimitedLivesTimeEnd);
    for (const std::string& id : player.items.GetAllItemIds()) limit(player.items.GetOrCreateItemState(id).unlimitedTimeEndSeconds);
}

void SetLastVisitTimeCommand::Execute(CommandContext&, Player& player) const {
    if (player.lastVisitActionDate != 0 && currentTime - player.lastVisitActionDate >= Player::returnRewardTimeMs)
        player.returnGift.needReward = true;
    const DateTime now = DateTime::FromUnixMillis(currentTime), last = DateTime::FromUnixMillis(player.lastVisitActionDate);
    if (now < last) CorrectTimes(player, now);
    else if (now.Date() != last.Date()) ShortenUnlimited(player, now);
    player.lastVisitActionDate = currentTime;
    player.lives.PullBackRefill(currentTime / 1000);
}
