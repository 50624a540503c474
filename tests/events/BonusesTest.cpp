#include "commands/families/Adm.h"
#include "engine/sound/Mixer.h"
#include "events/DailyGift.h"
#include "events/WheelOfFortunePopup.h"
#include "events/WoodenLives.h"
#include "tests/events/EventsWorld.h"
#include "tests/helpers/ContentFolder.h"
#include "ui/adm/AdmServices.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/services/Ads.h"
#include "ui/services/Developers.h"
#include "ui/services/Reports.h"

namespace {

struct BonusScreen : EventsWorld {
    BonusScreen() { screen.Add<RectTransform>(); }
    void Change(const std::function<void(Player&)>& change) { player.commands.ExecuteOrFail(AdmAnyActionCommand{change}); }
    int Coins() const { return player.player().items.GetCoins(); }
    const PlayerWheelOfFortune& Wheel() const { return player.player().wheelOfFortune; }
    // Confirms every prize that appears during the given time.
    void Watch(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f) {
            Run(0.1f);
            if (auto* prize = World::FindFirst<SimpleRewardsScreen>(); prize && prize->okBtn->object->IsActive()) prize->okBtn->Press();
            if (auto* box = World::FindFirst<BlueBoxRewardsScreen>(); box && box->okBtn->object->IsActive()) box->okBtn->Press();
        }
    }
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};
};

struct LateGift : DailyGiftPopup {
    static constexpr UseTemplate useTemplate{"LateGift"};
    bool hasPictures = false;
    bool IsReadyToShow() const override { return hasPictures; }
};

}

// ---- the daily gift

TEST_CASE("From the fifth level on, a gift is available every 18 hours, measured by the device's own clock") {
    EventsWorld world;
    auto isThere = [&] { return DailyGiftPopup::IsCanShowButtonNow(world.app); };
    CHECK(isThere());
    const DateTime opened = world.app.game->clock.DeviceNow();
    world.player.commands.ExecuteOrFail(AdmAnyActionCommand{[=](Player& player) { player.dailyGift.openedTime = opened; }});
    TestGame::SetNow(opened + TimeSpan::FromHours(18));
    CHECK_FALSE(isThere());
    TestGame::SetNow(opened + TimeSpan::FromHours(18) + TimeSpan::FromSeconds(1));
    CHECK(isThere());
    TestGame::SetNow(opened - TimeSpan::FromMinutes(5));
    CHECK_FALSE(isThere());
    // The clock was eight days ahead when the last gift was opened, and has been corrected: the player needn't wait eight days.
    TestGame::SetNow(opened - TimeSpan::FromDays(8));
    CHECK(isThere());
    for (int level : {4, 5}) {
        world.player.commands.ExecuteOrFail(AdmSetCampaignProgressCommand{level});
        CHECK(isThere() == (level == 5));
    }
}

TEST_CASE("The time of the last opening decides the next gift, with the probabilities from the table") {
    const DailyBonusMeta rows[] = {{1, "bomb", 5, 1, false}, {2, "rocket", 0, 1, false}, {3, "coin", 3, 1, false}};
    std::map<int, int> drawn;
    for (int day = 0; day < 800; ++day) {
        const DateTime opened = DateTime::Of(2026, 1, 1) + TimeSpan::FromHours(day * 18.3);
        auto draw = [&] { return DailyGiftPopup::GetGiftRandomlyUsingWeight({&rows[0], &rows[1], &rows[2]}, opened)->id; };
        const int id = draw();
        CHECK(draw() == id);
        ++drawn[id];
    }
    CHECK(drawn[2] == 0);
    CHECK(std::abs(drawn[1] - 500) < 60);
}

TEST_CASE("The first card that is tapped is final, and the player gets its gift immediately") {
    BonusScreen world;
    auto& popup = Templates::Create<DailyGiftPopup>().Init(world.app);
    world.tasks.Enqueue(popup);
    world.Run(3);
    auto middle = [&](size_t card) { return popup.Cards()[card]->GetRectTransform().WorldRect().Center(); };
    CHECK(middle(0).y == doctest::Approx(middle(4).y));
    Screen::SetDeviceSize({1080, 1920}); // when the phone is turned, the cards move into two rows
    world.Run(0.1f);
    CHECK(middle(0).y > middle(4).y + 300);
    const std::string before = world.player.Json();
    const Vec2 second = middle(1);
    world.Tap(second);
    const std::string chosen = world.player.Json();
    CHECK(chosen != before);
    popup.Clicked(3);
    world.Run(0.95f);
    const int sounds = Mixer::VoiceCount();
    world.Run(0.1f);
    CHECK(Mixer::VoiceCount() == sounds + 1); // the other cards turn, too
    world.Run(1);
    CHECK(world.player.Json() == chosen);
    const auto& rows = world.player.tables.dailyBonus.GetAllMetas();
    const auto first = std::ranges::find_if(rows, &DailyBonusMeta::dropsAsFirst);
    CHECK(popup.Cards()[1]->icon->sprite.sprite == FindLargeIcon(ItemMetas::Get(first->itemId).iconPath));
    for (auto& card : popup.Cards()) CHECK_FALSE(card->button->IsEnabled());
    popup.okBtn->Press();
    world.Run(0.5f);
    CHECK_FALSE(World::FindFirst<DailyGiftPopup>(true));
}

TEST_CASE("If the pictures of the daily gift arrive late, its cards are dealt only then") {
    BonusScreen world;
    std::string text = Resources::LoadText("templates/DailyGiftPopup.json").value();
    const ContentFolder content("templates/LateGift.json", text.replace(text.find("DailyGiftPopup"), 14, "LateGift"));
    ComponentTypes::Add<LateGift>();
    auto& popup = Templates::Create<LateGift>();
    world.tasks.Enqueue(popup.Init(world.app));
    for (bool isSeen : {false, true}) {
        popup.hasPictures = isSeen;
        world.Run(1);
        CHECK((popup.Cards().front()->transform->LocalScale().x > 0) == isSeen);
    }
}

TEST_CASE("Only the first daily gift is always the same: a later one may be unlimited lives, which begin immediately") {
    BonusScreen world;
    std::vector<const DailyBonusMeta*> rows;
    for (auto& row : world.player.tables.dailyBonus.GetAllMetas()) rows.push_back(&row);
    DateTime opened = DateTime::Of(2026, 1, 1);
    while (DailyGiftPopup::GetGiftRandomlyUsingWeight(rows, opened)->itemId != "unlimitedLives") opened = opened + TimeSpan::FromMinutes(1);
    world.Change([=](Player& player) { player.dailyGift.openedTime = opened; });
    auto& popup = Templates::Create<DailyGiftPopup>().Init(world.app);
    world.tasks.Enqueue(popup);
    world.Run(3);
    popup.Clicked(0);
    CHECK(world.app.playerProxy.GetActiveTownLivesContext().IsUnlimitedLives());
}

// ---- the wheel

TEST_CASE("A payer may spin the wheel again after ten minutes, up to five times a day") {
    EventsWorld world;
    const DateTime noon = DateTime::Of(2026, 1, 7, 12);
    WithoutVideoSpinStrategy strategy(world.app);
    struct {
        int spins;
        DateTime last, now;
        bool canSpin;
        std::optional<int> lock;
    } cases[] = {{4, noon, noon + TimeSpan::FromSeconds(599), false, 1},
                 {4, noon, noon + TimeSpan::FromSeconds(600), true, 0},
                 {5, noon, noon + TimeSpan::FromHours(3), false, {}},
                 {5, noon + TimeSpan::FromMinutes(719), noon + TimeSpan::FromMinutes(721), true, {}}};
    for (auto& spun : cases) {
        CAPTURE(spun.spins);
        world.player.commands.ExecuteOrFail(AdmAnyActionCommand{[&](Player& player) {
            player.wheelOfFortune = {}, player.wheelOfFortune.payerSpinCountLastDay = spun.spins,
            player.wheelOfFortune.payerLastSpinTime = spun.last;
        }});
        CHECK(strategy.IsAvailableAndNotCapped(spun.now) == spun.canSpin);
        const auto end = strategy.GetCapEndTime(spun.now);
        CHECK(end.has_value() == spun.lock.has_value());
        if (end && spun.lock) CHECK(std::round(*end - Clock::RealTime()) == *spun.lock);
    }
}

TEST_CASE("The wheel stops inside the sector that was drawn, and each of its handles pushes the pointer aside") {
    using Wheel = WheelOfFortunePopup;
    CHECK(Wheel::TurnedAfter(8, Wheel::TargetOf(0, 0)) == doctest::Approx(1090));
    CHECK(Wheel::TurnedAfter(9, Wheel::TargetOf(7, 0.8f)) == doctest::Approx(1441));
    for (auto [wheel, pointer] : {std::pair(-4.0f, 0.0f), {41.5f, 0}, {45, -10}, {50, -20}, {54, -24}, {55, 0}, {70, 0}})
        CHECK(Wheel::PointerAt(wheel) == doctest::Approx(pointer));
}

TEST_CASE("Five spins fill the shells and open the box, and nothing is lost or given twice, whenever the game is closed") {
    const std::vector<OneWeightedReward> wheel(8, {ItemReward::Coins(10), 1});
    const UnresolvedRewardList box({ItemReward::Coins(1000)}, {});
    for (float end : {0.1f, 4.0f, 8.3f, 9.5f, 10.6f, 13.0f, 30.0f}) {
        CAPTURE(end);
        BonusScreen world;
        world.Change([](Player& player) { player.wheelOfFortune.progress = 4; });
        auto open = [&](UITaskManager& tasks) -> WheelOfFortunePopup& {
            auto& popup =
                Templates::Create<WheelOfFortunePopup>().Init(world.app, std::make_shared<WithoutVideoSpinStrategy>(world.app), wheel, box);
            tasks.Enqueue(popup);
            return popup;
        };
        auto& popup = open(world.tasks);
        world.Run(0.5f);
        CHECK(popup.shells[3]->sprite->name == "shell");
        CHECK(popup.shells[4]->sprite->name == "shell-empty");
        popup.spinBtn->Press();
        popup.spinBtn->Press(); // a double tap
        CHECK(world.Coins() == 10);
        popup.closeBtn->Press();
        CHECK(popup.Wheel() == WheelOfFortunePopup::WheelState::spinning);
        world.Watch(end);
        const std::string saved = world.player.Json();
        World::Clear();
        world.player.Load(DeserializePlayer(world.player.platform, saved));
        SceneObject& next = SceneObject::New("Screen");
        next.Add<RectTransform>();
        UITaskManager tasks{*next.transform};
        auto& again = open(tasks);
        world.Watch(20);
        CHECK(world.Coins() == 1010);
        CHECK(world.Wheel().progress == 0);
        CHECK(again.Wheel() == WheelOfFortunePopup::WheelState::lockedWithTimer);
        again.closeBtn->Press();
        world.Run(1);
        CHECK_FALSE(World::FindFirst<WheelOfFortunePopup>(true));
        World::Clear();
    }
}

TEST_CASE("When the waiting time is over, the wheel unlocks by itself") {
    BonusScreen world;
    world.Change([](Player& player) {
        player.wheelOfFortune.payerSpinCountLastDay = 1,
        player.wheelOfFortune.payerLastSpinTime = ServerTime::GetUtcNow() - TimeSpan::FromSeconds(596.5);
    });
    auto& popup =
        Templates::Create<WheelOfFortunePopup>().Init(world.app, std::make_shared<WithoutVideoSpinStrategy>(world.app),
                                                      WheelOfFortunePayerConstants::wheelRewards, WheelOfFortunePayerConstants::boxRewards);
    world.tasks.Enqueue(popup);
    world.Run(0.5f);
    CHECK(popup.lockTimerText->Text() == "0:03");
    TestGame::SetNow(ServerTime::GetUtcNow() + TimeSpan::FromSeconds(5));
    world.Run(4);
    CHECK(popup.Wheel() == WheelOfFortunePopup::WheelState::canSpin);
}

TEST_CASE("After the last spin of the day the wheel unlocks at midnight") {
    BonusScreen world;
    TestGame::SetNow(DateTime::Of(2026, 1, 7, 23, 59));
    world.Change([](Player& player) {
        player.wheelOfFortune.payerSpinCountLastDay = 5;
        player.wheelOfFortune.payerLastSpinTime = ServerTime::GetUtcNow();
    });
    auto& popup =
        Templates::Create<WheelOfFortunePopup>().Init(world.app, std::make_shared<WithoutVideoSpinStrategy>(world.app),
                                                      WheelOfFortunePayerConstants::wheelRewards, WheelOfFortunePayerConstants::boxRewards);
    world.tasks.Enqueue(popup);
    world.Run(1.5f);
    CHECK(popup.Wheel() == WheelOfFortunePopup::WheelState::locked);
    TestGame::SetNow(DateTime::Of(2026, 1, 8));
    world.Run(1.5f);
    CHECK(popup.Wheel() == WheelOfFortunePopup::WheelState::canSpin);
}

TEST_CASE("A video gives one spin, and then the wheel is locked for ten minutes") {
    struct Network : Ads {
        bool isReady = false, isWatched = false;
        bool IsRewardedVideoPreloaded() override { return isReady; }
        bool ShowRewardedVideo(AdRewardType, OnResult onResult) override { return onResult(isWatched), true; }
    } network;
    BonusScreen world;
    world.app.Register<Ads>(network);
    auto open = [&]() -> WheelOfFortunePopup& {
        auto& popup = Templates::Create<WheelOfFortunePopup>().Init(world.app, std::make_shared<UsingVideoSpinStrategy>(world.app),
                                                                    WheelOfFortunePayerConstants::wheelRewards,
                                                                    WheelOfFortunePayerConstants::boxRewards);
        world.tasks.Enqueue(popup);
        world.Run(0.5f);
        return popup;
    };
    auto& popup = open();
    CHECK(popup.Wheel() == WheelOfFortunePopup::WheelState::locked);
    network.isReady = true;
    world.Run(1.1f);
    for (bool watched : {false, true}) { // a video that is closed before its end gives nothing
        CHECK(popup.Wheel() == WheelOfFortunePopup::WheelState::videoAvailable);
        network.isWatched = watched;
        popup.videoBtn->Press();
    }
    popup.HideAndClose();
    world.Run(0.5f);
    auto& later = open(); // the spin is still available
    later.spinBtn->Press();
    world.Watch(12);
    CHECK(world.Wheel().progress == 1); // the box stays closed until the fifth spin
    CHECK(later.Wheel() == WheelOfFortunePopup::WheelState::lockedWithTimer);
    CHECK(later.lockTimerText->Text() == StartingWith("9:"));
}

TEST_CASE("Only players who have bought something get the wheel, even if the server didn't answer at first") {
    struct Profile : UserAnalyticsManager {
        std::optional<UserAnalyticsDto> dto; // empty while the server doesn't answer
        void GetDataOnReady(const Referable*, std::function<void(const UserAnalyticsDto&)> callback) override {
            if (dto) callback(*dto);
        }
    } profile;
    BonusScreen world;
    world.app.Register<UserAnalyticsManager>(profile);
    for (bool hasBought : {false, true}) {
        WheelOfFortuneCtl ctl(world.app);
        int told = 0;
        auto comeToTown = [&] { ctl.OnReadyAndEnabled(world.screen.transform, [&] { ++told; }); };
        profile.dto.reset();
        comeToTown();
        profile.dto.emplace();
        if (hasBought) profile.dto->lastPurchaseDate = "2026-01-01T00:00:00Z";
        comeToTown();
        CHECK(told == (hasBought ? 2 : 0));
        CHECK(ctl.wheelRewards.size() == (hasBought ? 8 : 0));
        if (!hasBought) continue;
        auto& button = Templates::Create<WheelOfFortuneEventBtn>();
        button.Init(world.app, ctl);
        CHECK(button.object->IsActive());
        world.Change([](Player& player) {
            player.wheelOfFortune.payerSpinCountLastDay = 1;
            player.wheelOfFortune.payerLastSpinTime = ServerTime::GetUtcNow();
        });
        world.Run(WheelOfFortuneCtl::townBtnUpdatePeriodSec + 0.1f);
        CHECK_FALSE(button.object->IsActive()); // until the player can spin again
    }
}

// ---- wooden lives

TEST_CASE("While the village has its own lives, a panel shows those of the other town, and the train goes there") {
    struct : AbTestModule {
        bool CanActivateWoodenLives() const override { return true; }
    } everybody;
    BonusScreen world;
    world.app.Register<AbTestModule>(everybody);
    WoodenLives lives(world.app);
    lives.SaveEndDate(ServerTime::GetUtcNow() + TimeSpan::FromHours(53));
    lives.UpdateActiveState(ServerTime::GetUtcNow());
    CHECK_FALSE(lives.CreateExtraPanel(*world.screen.transform)); // the way back to the first town isn't explained yet
    world.Change([](Player& player) { player.tutorial.backToFirstTownShown = true; });
    CHECK(lives.CanShowPopup());
    for (int last : {5, 6}) {
        CAPTURE(last);
        world.Change([=](Player& player) {
            for (int id = 1; id <= last; ++id) player.buildings.Update(PlayerBuilding(id, BuildingState::available));
        });
        auto& host = Templates::Create<WoodenLivesInfoScreen>().Init();
        world.tasks.Enqueue(host);
        auto* panel = dynamic_cast<WoodenLivesPanel*>(lives.CreateExtraPanel(*host.root));
        REQUIRE(panel);
        panel->SetPopup(host);
        world.Run(0.5f);
        CHECK(panel->descriptionTxt->Text() == "Wooden hearts: all here");
        CHECK(panel->testTimer->Text() == "2d 4h");
        panel->goBtn->Press();
        world.Run(1);
        CHECK(world.roads.journeys == (last == 6));
        if (last == 5) host.HideAndClose();
        world.Run(1);
    }
    CHECK(world.player.player().ActiveTownId() == 2);
}
