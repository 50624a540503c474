#pragma once
#include "commands/sync/SyncRecords.h"
#include "engine/draw/Label.h"
#include "ui/App.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/services/Town.h"
#include "ui/widgets/Btn.h"

// What the game itself tells and asks, whichever screen is open.

// The game server asks for a newer program, and may insist on it.
class AppUpdatePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppUpdatePopup"};
    Ref<Label> text;
    Ref<Image> image;
    Ref<Btn> updateBtn, closeBtn;
    FIELDS_ON(CommonPopup, text, image, updateBtn, closeBtn)
    AppUpdatePopup& Init(const InitUpdatePopupDto& update);
};

// The gift for having updated. It comes with the server's first answer and waits for the town.
class AppUpdateRewardPopup : public SimpleRewardsScreen {
public:
    static constexpr UseTemplate useTemplate{"AppUpdateRewardPopup"};
    Ref<Label> text;
    Ref<Image> image;                                   // the server's, if it sends one
    FIELDS_ON(SimpleRewardsScreen, text, image)

    static void SetAfterUpdate(InitAfterUpdateDto gift) { afterUpdate = std::move(gift); }
    static bool NeedToShowRewardWindow() { return afterUpdate.has_value(); }
    AppUpdateRewardPopup& Init(App& newApp);

protected:
    void Credit() override;

private:
    static inline std::optional<InitAfterUpdateDto> afterUpdate;
};

// Asks for stars in the store, first after level 15 and then every 15 levels, until there are some.
class AppRateUsPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppRateUsPopup"};
    static constexpr int minLevelToShow = 15, minLevelDeltaToShow = 15;
    Ref<Btn> laterBtn, rateBtn;
    FIELDS_ON(CommonPopup, laterBtn, rateBtn)

    static bool IsCanShow(const Player& player);
    AppRateUsPopup& Init(App& newApp);

protected:
    void BeforeFirstShow() override;

private:
    void Answer(bool rates);
    App* app = nullptr;
};

// A present for who comes back after a week.
class PlayerReturnPopup : public SimpleRewardsScreen {
public:
    static constexpr UseTemplate useTemplate{"PlayerReturnPopup"};
    static std::vector<Reward> RewardsFor(bool hasNoLives, bool isPayer);
    PlayerReturnPopup& Init(App& newApp, bool isPayer);

protected:
    void Credit() override;
};

// A message with one button, which nothing else closes: no connection, a save that can't be written.
class MessagePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"MessagePopup"};
    Ref<Label> title, text, buttonTxt;
    Ref<Btn> button;
    FIELDS_ON(CommonPopup, title, text, buttonTxt, button)

    // Above everything, at once, and across scenes.
    static MessagePopup& ShowNow(const std::string& titleId, const std::string& textId, const std::string& buttonId,
                                 std::function<void()> onButton = {});
};

// The game server has another saved game than this device. Nothing else closes it: one of the two is played on.
class WhichProgressPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"WhichProgressPopup"};
    std::vector<Ref<Label>> levels, coins;              // of this device's, then of the server's
    std::vector<Ref<Btn>> playBtns;
    FIELDS_ON(CommonPopup, ("level", levels), coins, ("playBtn", playBtns))

    WhichProgressPopup& Init(const Player& devices, const Player& servers, std::function<void(bool isDevices)> onChosen);
};

// A few words in a queue of popups.
class CommonMessagePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"CommonMessagePopup"};
    Ref<Label> text, buttonTxt;
    Ref<Btn> mainBtn;
    FIELDS_ON(CommonPopup, text, buttonTxt, mainBtn)

    struct Button {
        std::string text;                               // empty: "OK"
        std::function<void()> onClick;
    };
    CommonMessagePopup& Init(const std::string& mainText, std::optional<Button> button, bool veilCloses);
};

// Which of these the town opens by itself.
struct ShellPopups : ShellTasks {
    UITaskRef GiftLink(App& app) override;
    UITaskRef UpdateReward(App& app) override;
    UITaskRef RateUs(App& app) override;
    UITaskRef PlayerReturn(App& app) override;

private:
    UITaskRef VkGift(App& app);
    std::shared_ptr<bool> hasVkGift;                    // null: the network wasn't asked yet
};
