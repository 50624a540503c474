#include "devconsole/AdmPopupsTab.h"
#include "player/rewards/RewardLists.h"
#include "player/state/Constants.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/screens/Templates.h"
#include "ui/tasks/UITaskManager.h"

static Reward Of(ItemId item, int count) { return ItemIdTools::Reward(item, count); }

void AdmPopupsTab::Popup(const char* caption, Gui::Size size, const Make& make) {
    if (!Gui::Button(caption, size)) return;
    hideAdm();
    taskManager.EnqueueNullable(make());
}
void AdmPopupsTab::Shell(const char* caption, float width, ShellPopup kind, const std::string& text) {
    Popup(caption, {.width = width}, [=, this] { return app.Get<AdmShell>().CreatePopup(app, kind, text); });
}

void AdmPopupsTab::OnGuiTab() {
    GuiRewards();
    Shell("RateUs popup", 400, ShellPopup::rateUs);
    {
        Gui::Row row;
        Shell("PlayerReturnReward(payer=false) popup", 295, ShellPopup::playerReturn);
        Shell("(payer=true)", 100, ShellPopup::playerReturnPayer);
    }
    {
        Gui::Disabled grey(!app.Get<AdmShop>().IsAvailable());
        Popup("GiftLink window", {.width = 400}, [this] { return app.Get<AdmShop>().CreateGiftLink(app); });
    }
    GuiWheel();
    CurtainUiButtons();
    winScreenAdm.WinScreenButtons();
    {
        Gui::Row row;
        Shell("ConnectionErrorPopup", 150, ShellPopup::connectionError);
        {
            Gui::Disabled grey(!app.Get<AdmOutsideServices>().IsAvailable());
            Popup("FacebookLoginRewardPopup", {.width = 180},
                  [this] { return app.Get<AdmOutsideServices>().CreateFacebookLoginReward(app, Constants::facebookLoginRewardCoins); });
        }
        Shell("CommonMessagePopup", 160, ShellPopup::commonMessage, "error text");
    }
    Gui::Row row;
    Shell("AppUpdatePopup", 150, ShellPopup::appUpdate);
    Shell("AppUpdateRewardPopup", 180, ShellPopup::appUpdateReward);
    Shell("TextMessagePopup", 150, ShellPopup::textMessage, "message");
}

void AdmPopupsTab::GuiRewards() {
    Popup("BlueBoxRewards screen", {.width = 400}, [this]() -> UITaskRef {
        return Templates::Create<BlueBoxRewardsScreen>().Init(
            app, {Of(ItemId::coin, 50), Of(ItemId::pick, 3), Of(ItemId::unlimitedLives, 120)}, {}, {});
    });
    struct {
        const char* caption;
        float width;
        std::vector<Reward> rewards;
    } const samples[] = {
        {"SimpleRewards screen", 252, {Of(ItemId::coin, 50), Of(ItemId::pick, 3), Of(ItemId::bomb, 1)}},
        {"5 rewards", 70, {Of(ItemId::coin, 100), Of(ItemId::pick, 3), Of(ItemId::bomb, 1), Of(ItemId::hammer, 1), Of(ItemId::rocket, 1)}},
        {"8 rewards",
         70,
         {Of(ItemId::coin, 100), Of(ItemId::unlimitedLives, 300), Of(ItemId::pick, 3), Of(ItemId::bomb, 1), Of(ItemId::hammer, 1),
          Of(ItemId::rocket, 1), Of(ItemId::hand, 2), Of(ItemId::rainbow, 1)}}};
    Gui::Row row;
    for (auto& sample : samples)
        Popup(sample.caption, {.width = sample.width},
              [&]() -> UITaskRef { return Templates::Create<SimpleRewardsScreen>().Init(app, sample.rewards, {}, {}); });
}

void AdmPopupsTab::GuiWheel() {
    Gui::Row row;
    Gui::Label("WheelOfFortune popup", {.width = 150});
    Gui::Disabled grey(!app.Get<AdmLiveEvents>().IsAvailable());
    for (auto& [caption, placement] : {std::pair("nonpayer", "nonpayer"), std::pair("payer", "")})
        Popup(caption, {.width = 100}, [&]() -> UITaskRef {
            std::vector<OneWeightedReward> wheel;
            for (int seconds : {300, 600, 900}) wheel.push_back({Of(ItemId::unlimitedLives, seconds), 1});
            for (int coins : {10, 20, 30, 20, 10}) wheel.push_back({Of(ItemId::coin, coins), 5});
            const UnresolvedRewardList box({Of(ItemId::coin, 1000), Of(ItemId::unlimitedLives, 300), Of(ItemId::hammer, 3)}, {});
            return app.Get<AdmLiveEvents>().CreateWheelOfFortune(app, placement, wheel, box);
        });
}

void AdmPopupsTab::CurtainUiButtons() {
    Gui::Row row;
    AdmShell& shell = app.Get<AdmShell>();
    if (Gui::Button("CurtainUI", {.width = 100})) shell.PlayCurtain({});
    int number = 0;
    for (int level : {1, 4, 0, 8, 7})
        if (Gui::Button(fmt::format("hint {}", ++number), {.width = 50})) shell.PlayCurtain(level);
}
