#pragma once
#include "commands/core/Command.h"
#include "player/state/Constants.h"

// Rewards that the game gives outside the shop, and their counters.

// Grants the rewards of one screen. Analytics always reports them with the same source.
template<class Name, FixedName fullName, StatRewardType source> struct GrantRewardsCommand {
    static constexpr Name name{fullName};
    std::vector<Reward> rewards;
    ARGS(rewards)
    void Execute(CommandContext& game, Player& player) const { RewardHelper::ApplyRewards(player, game.reports, rewards, source); }
};
using AfterUpdateRewardCommand =
    GrantRewardsCommand<OldCommandName, "Core.Commands.Commands.AfterUpdateRewardCommand", StatRewardType::appUpdateReward>;
using AddTutorRewardCommand = // new boosters or tricks, to try them out
    GrantRewardsCommand<CommandName, "Core.Commands.Town.AddTutorRewardCommand", StatRewardType::tutorReward>;
using ApplyGemFeverRewardCommand =
    GrantRewardsCommand<CommandName, "Core.Commands.Commands.ApplyGemFeverRewardCommand", StatRewardType::gemFeverReward>;
using ApplyGemRiverRewardCommand =
    GrantRewardsCommand<CommandName, "Core.Commands.Commands.ApplyGemRiverRewardCommand", StatRewardType::gemRiverReward>;

// Grants the rewards of any screen. Throws for an empty list, because that is a mistake of the screen.
struct TransferRewardsCommand {
    static constexpr CommandName name{"Core.Commands.Shared.TransferRewardsCommand"};
    std::vector<Reward> rewards;
    StatRewardType rewardType;
    std::optional<int> rewardTier;
    ARGS(rewardType, rewards)
    TransferRewardsCommand(std::vector<Reward> rewards, StatRewardType rewardType, std::optional<int> rewardTier = std::nullopt);
    void Execute(CommandContext& game, Player& player) const {
        RewardHelper::ApplyRewards(player, game.reports, rewards, rewardType, rewardTier);
    }
};

// The gift for coming back after a week.
struct AppPlayerReturnRewardCommand {
    static constexpr CommandName name{"Core.Commands.Commands.AppPlayerReturnRewardCommand"};
    std::vector<Reward> rewards;
    ARGS(rewards)
    void Execute(CommandContext& game, Player& player) const {
        RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::playerReturn);
        player.returnGift.needReward = false;
    }
};

// The daily gift, timed by the device's own clock.
struct ApplyDailyBonusCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.ApplyDailyBonusCommand"};
    std::vector<Reward> rewards;
    ARGS(rewards)
    void Execute(CommandContext& game, Player& player) const {
        player.dailyGift.openedTime = game.clock.DeviceNow();
        RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::dailyBonus);
    }
};

struct FacebookLoginRewardCommand {
    static constexpr CommandName name{"Core.Commands.Shared.FacebookLoginRewardCommand"};
    ARGS()
    bool Validate(const CommandContext& game) const { return !game.player().facebook.loginRewarded; }
    void Execute(CommandContext& game, Player& player) const {
        RewardHelper::ApplyRewards(player, game.reports, {ItemReward::Coins(Constants::facebookLoginRewardCoins)},
                                   StatRewardType::facebookLogin);
        player.facebook.loginRewarded = true;
    }
};

struct GiftLinkRewardsCommand {
    static constexpr CommandName name{"Core.Commands.Shared.GiftLinkRewardsCommand"};
    std::string giftLinkName;
    std::vector<Reward> rewards;
    ARGS(giftLinkName, ("rewards", ArgText(rewards, ",")))
    void Execute(CommandContext& game, Player& player) const {
        RewardHelper::ApplyRewards(player, game.reports, rewards, StatRewardType::giftLink);
        player.giftLink.received1 = giftLinkName;
        player.giftLink.received1TimeMillis = game.clock.UtcNow().ToUnixMillis();
    }
};

struct WheelOfFortuneProgressIncCommand {
    static constexpr CommandName name{"Core.Commands.Shared.WheelOfFortuneProgressIncCommand"};
    static constexpr int spinsToBox = 5;
    bool isPayer = false;
    DateTime now;
    ARGS(isPayer, now)
    bool Validate(const CommandContext& game) const { return game.player().wheelOfFortune.progress < spinsToBox; }
    void Execute(CommandContext& game, Player& player) const;
};

struct WheelOfFortuneProgressResetCommand {
    static constexpr CommandName name{"Core.Commands.Shared.WheelOfFortuneProgressResetCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.wheelOfFortune.progress = 0; }
};

// Runs when a visit begins: when the game starts, and when the clock has jumped. A player who was away for a week gets a gift. Also
// corrects times that were stored while the date was wrong.
struct SetLastVisitTimeCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.SetLastVisitTimeCommand"};
    int64_t currentTime = 0; // Unix milliseconds
    ARGS(currentTime)
    void Execute(CommandContext& game, Player& player) const;
    std::string Serialize() const { return fmt::format("CommandName: {} new: {}", name.full, currentTime); }
};
