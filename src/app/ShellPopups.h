#pragma once
#include "commands/sync/SyncRecords.h"
#include "engine/draw/Label.h"
#include "ui/App.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/services/Town.h"
#include "ui/widgets/Btn.h"

// Messages and questions of the game itself, which can appear over any screen.

// Asks the player to install a newer version. The game server can make that mandatory.
class AppUpdatePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"AppUpdatePopup"};
    Ref<Label> text;
    Ref<Image> image;
    Ref<Btn> updateBtn, closeBtn;
    FIELDS_ON(CommonPopup, text, image, updateBtn, closeBtn)
    AppUpdatePopup& Init(const InitUpdatePopupDto& update);
};

// The gift for updating the game. It arrives with the server's first answer and is shown in the town.
class AppUpdateRewardPopup : public SimpleRewardsScreen {
public:
    static constexpr UseTemplate useTemplate{"AppUpdateRewardPopup"};
    Ref<Label> text;
    Ref<Image> image; // shows the server's picture, if the server sends one
    FIELDS_ON(SimpleRewardsScreen, text, image)

    static void SetAfterUpdate(InitAfterUpdateDto gift) { afterUpdate = std::move(gift); }
    static bool NeedToShowRewardWindow() { return afterUpdate.has_value(); }
    AppUpdateRewardPopup& Init(App& newApp);

protected:
    void Credit() override;

private:
    static inline std::optional<InitAfterUpdateDto> afterUpdate;
};

// Asks for a rating in the store, first after level 15 and then every 15 levels, until the player agrees.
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

// A gift for players who come back after a week.
class PlayerReturnPopup : public SimpleRewardsScreen {
public:
    static constexpr UseTemplate useTemplate{"PlayerReturnPopup"};
    static std::vector<Reward> RewardsFor(bool hasNoLives, bool isPayer);
    PlayerReturnPopup& Init(App& newApp, bool isPayer);

protected:
    void Credit() override;
};

// A message that the player can only close with its one button, for example if there is no connection or the game can't be saved.
class MessagePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"MessagePopup"};
    Ref<Label> title, text, buttonTxt;
    Ref<Btn> button;
    FIELDS_ON(CommonPopup, title, text, buttonTxt, button)

    // Shows the message immediately and above everything else. It stays open when the scene changes.
    static MessagePopup& ShowNow(const std::string& titleId, const std::string& textId, const std::string& buttonId,
                                 std::function<void()> onButton = {});
};

// Asks which progress to keep if the game server has another one than this device. The popup closes only after a choice.
class WhichProgressPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"WhichProgressPopup"};
    std::vector<Ref<Label>> levels, coins; // first for this device's progress, then for the server's
    std::vector<Ref<Btn>> playBtns;
    FIELDS_ON(CommonPopup, ("level", levels), coins, ("playBtn", playBtns))

    WhichProgressPopup& Init(const Player& devices, const Player& servers, std::function<void(bool isDevices)> onChosen);
};

// A short message that waits its turn in the queue of popups.
class CommonMessagePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"CommonMessagePopup"};
    Ref<Label> text, buttonTxt;
    Ref<Btn> mainBtn;
    FIELDS_ON(CommonPopup, text, buttonTxt, mainBtn)

    struct Button {
        std::string text; // the text on the button; empty: "OK"
        std::function<void()> onClick;
    };
    CommonMessagePopup& Init(const std::string& mainText, std::optional<Button> button, bool veilCloses);
};

// The popups that the town opens by itself.
struct ShellPopups : ShellTasks {
    UITaskRef GiftLink(App& app) override;
    UITaskRef UpdateReward(App& app) override;
    UITaskRef RateUs(App& app) override;
    UITaskRef PlayerReturn(App& app) override;

private:
    UITaskRef VkGift(App& app);
    std::shared_ptr<bool> hasVkGift; // null: the social network wasn't asked yet
};
