#include "app/ShellPopups.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "social/FacebookLoginRewardPopup.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/WithSettings.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/People.h"
#include "ui/services/Sdks.h"

TEST_CASE("All gifts for an update are shown and granted, once") {
    FreshGame fresh;
    fresh.Run(1);
    Screen::SetDeviceSize({1080, 1920}); // an upright window, in which the four gifts are in two rows
    std::vector<RewardDto> gifts;
    for (const char* item : {"coin", "bomb", "hammer", "pick"}) gifts.push_back({.simple = SimpleRewardDto{item, 3}});
    AppUpdateRewardPopup::SetAfterUpdate({.localizedText = JsonValue::Object({{"en", "Come aboard"}}), .rewards = gifts});
    auto& popup = Templates::Create<AppUpdateRewardPopup>().Init(fresh.game->app);
    popup.StartTask();
    fresh.Run(2);
    const Rect words = popup.text->transform->Parent()->GetRectTransform().WorldRect();
    CHECK(popup.rewardContainer->Children().size() == gifts.size());
    for (Transform* gift : popup.rewardContainer->Children()) CHECK(gift->GetRectTransform().WorldRect().Top() < words.y);
    popup.okBtn->Press();
    popup.okBtn->Press();
    fresh.Run(0.5f);
    for (ItemId item : {ItemId::coin, ItemId::bomb, ItemId::hammer, ItemId::pick})
        CHECK(fresh.game->playerProxy.Get().items.GetAmount(item) == 3);
    CHECK_FALSE(AppUpdateRewardPopup::NeedToShowRewardWindow());
}

TEST_CASE("A gift that arrives while the player is on the map opens there") {
    struct Facebook : FacebookSdk {
        bool isLoggedIn = false;
        bool IsAvailable() const override { return true; }
        bool IsInitialized() const override { return true; }
        bool IsLoggedIn() const override { return isLoggedIn; }
    };
    Facebook network;
    FreshGame fresh;
    fresh.game->app.Register<FacebookSdk>(network);
    fresh.ToMap(14);
    ScriptedPlayer player(*fresh.game);
    player.Rest();
    fresh.game->sync.onLateAnswer({.afterUpdate = InitAfterUpdateDto{.rewards = {{.simple = SimpleRewardDto{"coin", 300}}}}});
    fresh.Run(1);
    CHECK(World::FindFirst<AppUpdateRewardPopup>());
    player.Rest();
    network.isLoggedIn = true;
    fresh.game->app.Get<FacebookModule>().OnLoggedIn();
    fresh.Run(1);
    CHECK(World::FindFirst<FacebookLoginRewardPopup>());
    player.Rest();
    const int before = fresh.game->playerProxy.Get().items.GetCoins();
    Device::SetUtcTicks(Device::UtcTicks() + int64_t{9} * 86'400 * Device::ticksPerSecond); // the device slept meanwhile
    fresh.Run(1);
    player.Rest();
    CHECK(fresh.game->playerProxy.Get().items.GetCoins() >= before + 7000);
}

TEST_CASE("The player is asked for a rating at level 15, and again 15 levels after declining") {
    struct {
        int progress, prevLevel;
        bool rated;
        bool asks;
    } const cases[] = {{14, 0, false, false}, {15, 0, false, true}, {34, 20, false, false}, {35, 20, false, true}, {90, 20, true, false}};
    for (auto& [progress, prevLevel, rated, asks] : cases) {
        CAPTURE(progress);
        Player player(PlatformImpl::DefaultInit(), "u1");
        std::vector<PlayerZqLevel> levels(static_cast<size_t>(progress));
        for (auto& level : levels) level.complete = true;
        player.levels.AdmSetAll(levels);
        player.rateUs.prevLevel = prevLevel;
        player.rateUs.rated = rated;
        CHECK(AppRateUsPopup::IsCanShow(player) == asks);
    }
}

TEST_CASE("A returning player gets a gift, and a larger one if they have never paid") {
    struct {
        int purchases, coins;
    } const cases[] = {{0, 7000}, {1, 3000}};
    for (auto& [purchases, coins] : cases) {
        CAPTURE(purchases);
        FreshGame fresh;
        fresh.ToMap(14);
        App& app = fresh.game->app;
        app.commands->ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) {
            player.returnGift.needReward = true;
            player.tracking.firstPurchaseProgress = purchases;
        }});
        const int before = app.player().items.GetCoins();
        const UITaskRef gift = app.Get<ShellTasks>().PlayerReturn(app);
        REQUIRE(gift);
        gift->StartTask();
        fresh.Run(1);
        World::FindFirst<PlayerReturnPopup>()->okBtn->Press();
        CHECK(app.player().items.GetCoins() == before + coins);
    }
}

TEST_CASE("The town shows waiting gifts to a returning player, and asks for a rating if the game has a store page") {
    struct Guest : ScriptedPlayer {
        using ScriptedPlayer::ScriptedPlayer;
        std::string seen;
        void Leave(const BasePopup& popup) override {
            for (const char* name : {"AppUpdateRewardPopup", "PlayerReturnPopup", "AppRateUsPopup"})
                if (popup.object->name == name) seen += std::string(name) + " ";
            ScriptedPlayer::Leave(popup);
        }
    };
    for (const std::string store : {"", "https://store/cloverbay"}) {
        CAPTURE(store);
        const WithSettings there([&](GameSettings& settings) { settings.storePageUrl = store; });
        FreshGame fresh;
        fresh.ToMap(14);
        AppUpdateRewardPopup::SetAfterUpdate({.rewards = {{.simple = SimpleRewardDto{"coin", 300}}}});
        Device::SetUtcTicks(Device::UtcTicks() + int64_t{9} * 86'400 * Device::ticksPerSecond);
        fresh.StartAgain();
        Guest guest(*fresh.game);
        guest.ToMap();
        guest.WinLevel();
        guest.Rest();
        CHECK(guest.seen == std::string("AppUpdateRewardPopup PlayerReturnPopup ") + (store.empty() ? "" : "AppRateUsPopup "));
        CHECK_FALSE(fresh.game->playerProxy.Get().returnGift.needReward);
        CHECK_FALSE(AppUpdateRewardPopup::NeedToShowRewardWindow());
    }
}

TEST_CASE("A gift of the network vk opens in town once, however late the network reports it") {
    struct Vk : VkSdk {
        std::function<void(bool)> reply;
        bool atOnce = false;
        int asked = 0, used = 0;
        void AskForGift(std::function<void(bool)> onReply) override {
            ++asked;
            if (atOnce) onReply(true);
            else reply = std::move(onReply);
        }
        void UseGift() override { ++used; }
    };
    for (const std::string answers : {"at once", "in town", "in a level"}) {
        CAPTURE(answers);
        Vk vk;
        vk.atOnce = answers == "at once";
        FreshGame fresh;
        fresh.game->platform.isVk = true;
        fresh.game->app.Register<VkSdk>(vk);
        fresh.ToMap(14);
        const Player& owner = fresh.game->playerProxy.Get();
        const int before = owner.items.GetAmount(ItemId::pick);
        ScriptedPlayer player(*fresh.game);
        player.Rest();
        CHECK(vk.used == vk.atOnce);
        if (answers == "in a level") {
            player.OpenNextLevel();
            player.WaitForLevel();
        }
        if (vk.reply) vk.reply(true);
        if (answers == "in a level") {
            fresh.game->GoToTown({});
            player.WaitForMap();
        }
        player.Rest();
        CHECK(owner.items.GetAmount(ItemId::pick) == before + 1);
        CHECK(owner.giftLink.received1 == "vk");
        if (vk.reply) vk.reply(true); // the network reports the same gift again
        fresh.game->app.Get<TownScreen>().RecheckTasks();
        player.Rest();
        CHECK(vk.used == 1);
        CHECK(vk.asked == 1);
    }
}
