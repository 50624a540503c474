#include "engine/GlobalRandom.h"
#include "player/rewards/RewardLists.h"
#include "player/rewards/WinRewards.h"
#include "tests/player/TestPlayer.h"

using Lines = TestPlayer::Lines;

static Lines Texts(const std::vector<Reward>& rewards) {
    Lines texts;
    for (const Reward& reward : rewards) texts.push_back(reward.ToString());
    return texts;
}

TEST_CASE("A reward's id decides what is given") {
    TestPlayer test;
    struct {
        const char *id, *reward, *statistics;
    } cases[] = {{"coin", "ItemReward coin:7", "coin"},
                 {"life", "LifeReward 7", "life"},
                 {"live", "LifeReward 7", "life"},
                 {"unlimitedLives", "UnlimitedLivesReward 7", "unlimitedLives"},
                 {"unlim-live", "UnlimitedLivesReward 7", "unlimitedLives"},
                 {"unlim-rocket", "UnlimitedItemsReward rocket:7", "rocket"}};
    for (const auto& reward : cases) {
        auto made = RewardUtils::SafeReward(reward.id, 7);
        CHECK(made->ToString() == reward.reward);
        CHECK(made->StatisticsKey() == reward.statistics);
        // Offers create their rewards with ToReward, which must return the same reward.
        if (auto item = EnumValue<ItemId>(reward.id)) CHECK(ItemMetas::Get(*item).ToReward(7).ToString() == reward.reward);
    }
    CHECK(!RewardUtils::SafeReward("unlim-Rocket", 7));
    CHECK(!RewardUtils::SafeReward("Coin", 7));
    CHECK(test.log == Lines{"Unknown reward item: unlim-Rocket", "Unknown reward item: Coin"});
}

TEST_CASE("Rewards are granted in order, and reported once with their sums") {
    TestPlayer test;
    RewardHelper::ApplyRewards(test.player, test,
                               {ItemReward::Coins(100), LifeReward(1), ItemReward::Coins(-50), ItemReward(ItemId::pick, 2)},
                               StatRewardType::levelWin, 3);
    CHECK(test.events == Lines{"coin 0->100", "lives +1", "coin 100->50", "pick 0->2"});
    CHECK(test.reports == Lines{"earned 100", "spent 50", "levelWin3 coin=50 life=1 pick=2"});
    RewardHelper::ApplyRewards(test.player, test, {ItemReward::Coins(0)}, std::nullopt);
    CHECK(test.reports.size() == 3);

    RewardHelper::ApplyRewards(
        test.player, test, {UnlimitedLivesReward(600), UnlimitedLivesReward(1800), UnlimitedItemsReward(ItemId::bomb, 60)}, std::nullopt);
    CHECK(test.player.lives.ContextNow(1, false).GetSecondsOfRemainUnlimited() == 2400);
    CHECK(test.player.items.IsInfinite("bomb"));
}

TEST_CASE("A list with an entry that can't be granted grants nothing at all") {
    TestPlayer test;
    std::vector<OldReward> list = {{RewardType::Item, "coin", 5}, {RewardType::Item, "live", 1}, {RewardType::UnlimitedItems, "bomb", 9}};
    CHECK_THROWS_WITH_AS(RewardHelper::ApplyRewardsOld(test.player, test, list, StatRewardType::goal),
                         "ApplyReward: unknown type: UnlimitedItems", OutOfRangeError);
    CHECK(test.events.empty());
    list.pop_back();
    RewardHelper::ApplyRewardsOld(test.player, test, list, StatRewardType::goal);
    CHECK(test.events == Lines{"coin 0->5", "lives +1"});
    CHECK(test.reports.back() == "goal coin=5 live=1");
}

TEST_CASE("One reward of each group is drawn by its weight") {
    auto list = RewardUtils::ParseFromString(
        R"(coin: 100, hammer: {group: 1, weight: 3, min: 1, max: 2}, "pick": {"group": 1, "weight": 1, "min": 1, "max": 1}, life: 2)");
    SeedGlobalRandom(5);
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i) {
        Lines rewards = Texts(list.Resolve());
        REQUIRE(rewards.size() == 3);
        CHECK(rewards[0] == "ItemReward coin:100");
        CHECK(rewards[1] == "LifeReward 2");
        ++drawn[rewards[2]];
    }
    CHECK(drawn.size() == 3);
    CHECK(drawn["ItemReward pick:1"] == doctest::Approx(1000).epsilon(0.15));
    CHECK(drawn["ItemReward hammer:2"] == doctest::Approx(1500).epsilon(0.15));
}

TEST_CASE("Invalid entries in a reward text are skipped, as long as the rest can be read") {
    TestPlayer test;
    auto list = RewardUtils::ParseFromString("coin: 2.5, gold: 3, bomb: 1, hand: {group: 2, weight: 0, min: 1, max: 1}");
    CHECK(Texts(list.Resolve()) == Lines{"ItemReward bomb:1"});
    CHECK(test.log == Lines{"Invalid reward value type", "Unknown reward item: gold", "A group of rewards without any weight is skipped"});
    CHECK_THROWS_AS(RewardUtils::ParseFromString("coin 3"), JsonError);

    RewardList lines("coin: 5\nrocket: 1");
    CHECK(Texts(lines.Get().Resolve()) == Lines{"ItemReward coin:5", "ItemReward rocket:1"});
    CHECK(RewardUtils::ParseFromString("").IsEmpty());
}

TEST_CASE("Where only fixed rewards are possible, random ones are dropped with one warning") {
    TestPlayer test;
    std::vector<RewardDto> dtos = {{.simple = SimpleRewardDto{"coin", 5}},
                                   {.weighted = WeightedRewardDto{"bomb", 5, 1, 1, 1}},
                                   {.weighted = WeightedRewardDto{"pick", 2, 1, 1, 1}},
                                   {}};
    CHECK(Texts(RewardUtils::SafeParseSimpleRewardsFromDto(dtos)) == Lines{"ItemReward coin:5"});
    CHECK(test.log == Lines{"Cannot parse weighted reward as simple reward"});
    CHECK(Texts(UnresolvedRewardList::FromDto(dtos).Resolve()) == Lines{"ItemReward coin:5", "ItemReward bomb:1", "ItemReward pick:1"});
}

TEST_CASE("A won level gives coupons for the room: more if it was hard, none for a lesson") {
    struct {
        LevelHardnessType hardness;
        int movesLeft, coupons;
    } cases[] = {{LevelHardnessType::NORMAL, 0, 50},
                 {LevelHardnessType::HARD, 5, 75},
                 {LevelHardnessType::VERY_HARD, 4, 94},
                 {LevelHardnessType::TUTOR, 9, 0}};
    for (auto& level : cases)
        CHECK(WinRewards::GetDecorCouponsOnLevelWin(
                  {.result = Match3GameResult::PlayerWin, .hardness = level.hardness, .turnsLeft = level.movesLeft}) == level.coupons);
    CHECK_THROWS_WITH(WinRewards::GetDecorCouponsOnLevelWin({.result = Match3GameResult::PlayerLose}), "Invalid result state: PlayerLose");
}
