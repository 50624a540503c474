#include "commands/families/Bonuses.h"
#include "player/gamedata/GiftLinks.h"
#include "tests/ui/PlayerWorld.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardCounters.h"
#include "ui/rewards/RewardScreens.h"

static const std::vector<Reward> threePrizes{ItemReward::Coins(300), ItemReward(ItemId::bomb, 2), LifeReward(1)};

static std::vector<std::string> CardTexts() {
    std::vector<std::string> texts;
    for (auto* card : World::FindAll<IconTextParticle>())
        if (card->object->IsActive()) texts.push_back(card->descriptionTxt->Text());
    return texts;
}

TEST_CASE("A reward shows its amount, or how long it lasts") {
    PlayerWorld world;
    struct {
        Reward reward;
        const char *count, *time;
    } cases[] = {
        {ItemReward::Coins(250), "250", ""},
        {ItemReward(ItemId::rocket, 3), "+3", ""},
        {LifeReward(1), "", ""},
        {LifeReward(2), "+2", ""},
        {UnlimitedLivesReward(1800), "", "30m"},
        {UnlimitedItemsReward(ItemId::bomb, 5400), "", "1h 30m"},
    };
    for (auto& [reward, count, time] : cases) {
        CAPTURE(reward.ToString());
        auto& item = Templates::Create<SimpleRewardItem>();
        item.Init(world.app, reward);
        const bool hasTime = *time;
        CHECK(item.ribbon->IsActive() == hasTime);
        CHECK(item.descriptionTxt->object->IsActive() != hasTime);
        CHECK((hasTime ? item.timer : item.descriptionTxt)->Text() == (hasTime ? time : count));
        CHECK(IconTextParticle::InitPrizeAmount(reward) == (hasTime ? time : count)); // a prize box shows the same text
    }
    CHECK_THROWS_WITH(Templates::Create<SimpleRewardItem>().Init(world.app, Reward{RewardType(9), ItemId::coin, 1}),
                      "Unknown reward type Core.Models.Rewards.Reward");
}

TEST_CASE("Rewards in a list are credited once, by the tap that takes them, and only if their source is given") {
    for (auto source : {std::optional<StatRewardType>(), std::optional(StatRewardType::levelOfTheDay)}) {
        PlayerWorld world;
        auto& screen =
            Templates::Create<SimpleRewardsScreen>().Init(world.app, threePrizes, source, source ? std::optional(4) : std::nullopt);
        screen.StartTask();
        world.Run(0.6f);
        CHECK(world.player.player().items.GetCoins() == 0);
        world.player.TakeLog();
        screen.okBtn->Press();
        screen.okBtn->Press();
        world.Run(0.5f);
        CHECK(world.player.player().items.GetCoins() == (source ? 300 : 0));
        CHECK(std::ranges::count(world.player.TakeLog(), "levelOfTheDay4 {coin: 300, bomb: 2, life: 1}") == (source ? 1 : 0));
        CHECK_FALSE(World::FindFirst<SimpleRewardsScreen>());
    }
}

TEST_CASE("On a slow device, a reward can be taken within a second") {
    PlayerWorld world;
    world.Frame(0.3f);
    auto& screen = Templates::Create<SimpleRewardsScreen>().Init(world.app, threePrizes, {});
    screen.StartTask();
    for (int i = 0; i < 3; ++i) world.Frame(0.3f);
    CHECK(screen.okBtn->IsInteractable());
}

TEST_CASE("Rewards that were taken fly to counters, which begin with the old amounts and disappear by themselves") {
    PlayerWorld world;
    auto shown = [] {
        Lines texts;
        for (auto* counter : World::FindAll<RewardCounter>()) texts.push_back(counter->text->Text());
        return texts;
    };
    world.player.commands.ExecuteOrFail(
        TransferRewardsCommand({ItemReward::Coins(40), UnlimitedItemsReward(ItemId::bomb, 600)}, StatRewardType::goal));
    auto& screen = Templates::Create<SimpleRewardsScreen>().Init(world.app, {ItemReward(ItemId::bomb, 2), ItemReward::Coins(300)},
                                                                 StatRewardType::goal);
    screen.StartTask();
    world.Run(1.5f);
    CHECK(shown().empty());
    screen.okBtn->Press();
    CHECK(shown() == Lines{"40", "0"}); // the counter of coins is in the first row
    world.Run(1.8f);
    CHECK(shown() == Lines{"340", "2"});
    world.Run(1);
    CHECK(shown().empty());
}

TEST_CASE("If the time of a gift has begun before it is opened, its counter rises only to the time that is left") {
    PlayerWorld world;
    const std::vector<Reward> gift{UnlimitedLivesReward(900)};
    world.player.commands.ExecuteOrFail(TransferRewardsCommand(gift, StatRewardType::goal));
    auto& screen = Templates::Create<SimpleRewardsScreen>().Init(world.app, gift, {});
    screen.StartTask();
    world.Run(1.5f);
    TestGame::SetNow(DateTime::FromUnixSeconds(TestGame::startSeconds + 60));
    screen.okBtn->Press();
    const Label& counter = *World::FindFirst<RewardCounter>()->text;
    CHECK(counter.Text() == "00:00");
    world.Run(1.8f);
    CHECK(counter.Text() == "14:00");
}

TEST_CASE("Six rewards take smaller slots than five") {
    PlayerWorld world;
    auto slotWidth = [&](size_t count) {
        auto& screen = Templates::Create<EventStartRewardScreen>().Init(world.app, std::vector<Reward>(count, ItemReward::Coins(5)), {},
                                                                        TextId::bank_title);
        CHECK(screen.rewardContainer->Children().size() == count);
        return screen.rewardContainer->Children().front()->GetRectTransform().Size().x;
    };
    CHECK(slotWidth(6) < slotWidth(5));
    for (size_t count : {1, 5, 6, 8}) {
        auto& screen = Templates::Create<SimpleRewardsScreen>().Init(world.app, std::vector<Reward>(count, ItemReward::Coins(5)), {});
        screen.StartTask();
        world.Run(1);
        const auto& slots = screen.rewardContainer->Children();
        const float left = slots.front()->GetRectTransform().WorldRect().x, right = slots.back()->GetRectTransform().WorldRect().Right();
        CHECK((left + right) / 2 == doctest::Approx(960).epsilon(0.001)); // in the middle of the screen
        screen.FinishAndClose();
    }
}

TEST_CASE("Six prizes are large and fully visible in an upright window, even if it is turned while they fly") {
    PlayerWorld world;
    const std::vector<Reward> six(6, ItemReward::Coins(5));
    const std::function<PresentScreen*()> screens[] = {
        [&] { return &Templates::Create<SimpleRewardsScreen>().Init(world.app, six, {}); },
        [&] { return &Templates::Create<EventStartRewardScreen>().Init(world.app, six, {}, TextId::bank_title); },
        [&] { return &Templates::Create<BlueBoxRewardsScreen>().Init(world.app, six, {}, {}); },
        [&] {
            return &Templates::Create<ChestRewardsPopup>().Init(std::vector(6, Prize::FromItemMeta(ItemIdTools::Meta(ItemId::coin), 5)));
        },
    };
    for (auto& create : screens) {
        PresentScreen& screen = *create();
        CAPTURE(screen.ToString());
        screen.StartTask();
        world.Run(0.5f);
        if (auto* chest = dynamic_cast<ChestRewardsPopup*>(&screen)) chest->openBtn->Press();
        world.Run(1.1f);
        for (const auto& [window, width] : {std::pair(Vec2{1080, 1920}, 390.0f), {{1920, 1080}, 170.0f}}) {
            CAPTURE(window.x);
            Screen::SetDeviceSize(window);
            world.Run(3);
            const auto cards = screen.object->GetAllInChildren<IconText>();
            CHECK(cards.size() == 6);
            for (size_t i = 0; i < cards.size(); ++i) {
                const Rect card = cards[i]->GetRectTransform().WorldRect();
                CHECK(card.width >= width);
                CHECK(Screen::SafeArea().Contains({card.x, card.y}));
                CHECK(Screen::SafeArea().Contains({card.Right(), card.Top()}));
                for (size_t j = 0; j < i; ++j) CHECK_FALSE(cards[j]->GetRectTransform().WorldRect().Contains(card.Center()));
            }
        }
        screen.FinishAndClose();
        world.Run(0.1f);
    }
}

TEST_CASE("The prize box credits its rewards when it opens, and its cards land one after the other") {
    PlayerWorld world;
    std::vector<Reward> eight(8, ItemReward::Coins(10));
    auto& screen = Templates::Create<BlueBoxRewardsScreen>().Init(world.app, eight, StatRewardType::restoreBuilding, 3, "box_gold");
    screen.StartTask();
    // Rewards for which the box has no place are neither shown nor credited.
    CHECK(world.player.player().items.GetCoins() == 60);
    world.Run(1.38f);
    CHECK(CardTexts().empty());
    world.Run(0.1f);
    CHECK(CardTexts() == Lines{"10"});
    world.Run(2.5f);
    CHECK(CardTexts().size() == 6);
    auto marks = screen.object->Find("root/content/panels/sixPlacePanel")->transform->Children();
    auto cards = World::FindAll<IconTextParticle>();
    std::erase_if(cards, [](auto* card) { return !card->object->IsActive(); });
    for (size_t i = 0; i < 6; ++i) CHECK((cards[i]->transform->Position() - marks[i]->Position()).Length() < 0.5f);
    screen.okBtn->Press();
    world.Run(0.5f);
    CHECK(world.player.player().items.GetCoins() == 60);
}

TEST_CASE("A prize box doesn't change its size when it begins to open") {
    PlayerWorld world;
    for (const char* screen : {"SimpleRewardsScreen", "PrizeLetter", "BlueBoxRewardsScreen", "ChestRewardsPopup"}) {
        CAPTURE(screen);
        Transform& stage = *Templates::Load(screen).Find("root/content/show/stage")->transform;
        Animator& box = stage.Children()[0]->object->Copy().Need<Animator>();
        const float size = box.transform->LocalScale().x;
        box.Play("box_opening");
        world.Frame();
        CHECK(box.transform->LocalScale().x == size);
    }
}

TEST_CASE("The chest opens with the first tap and closes with the second") {
    PlayerWorld world;
    Lines heard;
    auto& chest = Templates::Create<ChestRewardsPopup>().Init(
        {Prize::FromItemMeta(ItemIdTools::Meta(ItemId::coin), 100), GiftLinks::RewardToPrize(UnlimitedLivesReward(7200))});
    chest.onOpenChest.Add([&] { heard.push_back("open"); });
    chest.onTakePrizes.Add([&] { heard.push_back("taken"); });
    chest.StartTask();
    world.Run(0.4f);
    chest.openBtn->Press();
    CHECK_FALSE(chest.openBtn->object->IsActive());
    world.Run(2);
    CHECK(CardTexts() == Lines{"+100", "120m"});
    CHECK(chest.openTxt->Text() == TextId::text_gotit.GetText());
    chest.openBtn->Press();
    chest.openBtn->Press();
    CHECK(heard == Lines{"open", "taken"});
    world.Run(0.5f);
}

TEST_CASE("A gift with more rewards than the chest can show gives all of them, and can be closed") {
    PlayerWorld world;
    GiftLink gift{"spring", std::vector<Reward>(7, ItemReward::Coins(10)), {}, {}};
    gift.rewards.insert(gift.rewards.begin(), UnlimitedLivesReward(7200));
    auto& chest = ChestRewardsPopup::ForGiftLink(world.app, gift);
    chest.StartTask();
    world.Run(0.4f);
    chest.openBtn->Press();
    world.Run(3);
    CHECK(world.player.player().items.GetCoins() == 70);
    CHECK(CardTexts().size() == 6);
    REQUIRE(chest.openBtn->object->IsActive());
    chest.openBtn->Press();
    CHECK(World::FindAll<RewardCounter>().back()->text->Text() == "00:00"); // there were no unlimited lives before
    world.Run(0.5f);
    CHECK_FALSE(World::FindFirst<ChestRewardsPopup>());
}

TEST_CASE("A restored building gives three different rewards, drawn by weight") {
    PlayerWorld world;
    const GameDataModel tables([](const std::string&) {
        return "id,itemId,weight,min,max\n1,bomb,5,2,5\n2,coin,0,1,1\n3,unlimitedLives,3,900,900\n4,hammer,1,3,3\n5,pick,1,1,1\n";
    });
    world.app.model = &tables;
    std::map<std::string, std::set<int>> drawn;
    auto drawOften = [&] {
        drawn.clear();
        for (int i = 0; i < 300; ++i) {
            auto rewards = BlueBoxRewardsScreen::GetBuildingRepairRewards(world.app);
            std::set<ItemId> kinds;
            for (auto& reward : rewards) {
                kinds.insert(reward.GetItemId());
                drawn[ItemIdTools::Name(reward.GetItemId())].insert(reward.amount);
            }
            REQUIRE(kinds.size() == 3);
        }
    };
    drawOften();
    CHECK(drawn == decltype(drawn){{"bomb", {2, 3, 4}}, {"unlimitedLives", {900}}, {"hammer", {3}}, {"pick", {1}}});
    world.player.commands.ExecuteOrFail(TransferRewardsCommand({UnlimitedLivesReward(60)}, StatRewardType::goal));
    drawOften();
    CHECK_FALSE(drawn.contains("unlimitedLives"));
}
