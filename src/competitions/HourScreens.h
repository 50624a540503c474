#pragma once
#include "competitions/HourCompetition.h"
#include "events/core/EventProgressBtn.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/TownBtn.h"

class HourCompetitionEventBtn : public EventGainBtn {
public:
    static constexpr UseTemplate useTemplate{"HourCompetitionEventBtn"};
    Ref<SceneObject> collectRewardPane; // shown while the prize is waiting
    FIELDS_ON(EventGainBtn, collectRewardPane)

    void Init(App& newApp, UITaskManager& taskManager, const BundleEventMeta& meta);
    void UpdateState() override;
    void RunWinAnim(const EventScores& scores) override;
    void UpdateFromAdm() override { ctl = std::make_shared<HourCompetitionCtl>(*app, ctl->taskManager, eventMeta); }
    ExtraPanelProvider* SidePanel() override { return ctl->GetState() == HourCompetitionState::finished ? nullptr : ctl.get(); }
    UITaskRef MaybeShowStartPopup() { return ctl->MaybeShowStartPopup(); }

protected:
    void UpdateTimer() override;

private:
    Task<> CheckReward();
    std::shared_ptr<HourCompetitionCtl> ctl;
    bool isChecking = false, canCollectReward = false;
};

// A row of the table. In the popups it also shows the player's name and the prize; the small panel has no room for them.
class HourCompetitionLeaderboardItem : public Component {
public:
    Ref<Image> background, medal, playerIcon, scoreIcon;
    Optional<SceneObject> playerLoadingIcon;
    Ref<Label> placeTxt, scoreTxt;
    Optional<Label> playerNameTxt;
    Optional<Btn> firstPlaceGift;
    Optional<RectTransform> tooltipAnchor;
    FIELDS(background, medal, playerIcon, scoreIcon, playerLoadingIcon, placeTxt, scoreTxt, playerNameTxt, firstPlaceGift, tooltipAnchor)
    void FillInfo(HourCompetitionCtl& ctl, const CompetitionTableRow& row, int place);
};

// The five rows of a group, and a turning icon until they are loaded.
class HourCompetitionTable : public Component {
public:
    Ref<SceneObject> leaderboardItemsPane, loadingIcon;
    std::vector<Ref<HourCompetitionLeaderboardItem>> opponents;
    Ref<HourCompetitionLeaderboardItem> self;
    FIELDS(leaderboardItemsPane, loadingIcon, opponents, self)
    Task<int> Load(std::shared_ptr<HourCompetitionCtl> ctl); // returns the player's place; 0: no table
};

// Base class of the three popups that are shown before, during and after an hour competition. It has what they share: a header
// for the kind of competition, a ribbon and a timer.
class HourCompetitionScreen : public CommonPopup {
public:
    Ref<Image> header, panel;
    Ref<Label> titleTxt, timerTxt;
    FIELDS_ON(CommonPopup, header, panel, titleTxt, timerTxt)

protected:
    void InitTheme(std::shared_ptr<HourCompetitionCtl> newCtl);
    void CloseWith(Btn& button);
    void BeforeFirstShow() override;
    std::shared_ptr<HourCompetitionCtl> ctl;
};

class HourCompetitionStartPopup : public HourCompetitionScreen {
public:
    static constexpr UseTemplate useTemplate{"HourCompetitionStartPopup"};
    Ref<Label> descriptionTxt;
    Ref<Btn> startBtn, closeBtn;
    Ref<SceneObject> loadingIcon;
    FIELDS_ON(HourCompetitionScreen, descriptionTxt, startBtn, closeBtn, loadingIcon)
    HourCompetitionStartPopup& Init(std::shared_ptr<HourCompetitionCtl> newCtl, bool newAutoOpen);

private:
    void OnStartBtnClick();
    Task<> Begin();
    bool autoOpen = false;
};

class HourCompetitionPopup : public HourCompetitionScreen {
public:
    static constexpr UseTemplate useTemplate{"HourCompetitionPopup"};
    Ref<Btn> closeBtn, infoBtn;
    Ref<HourCompetitionTable> table;
    FIELDS_ON(HourCompetitionScreen, closeBtn, infoBtn, table)
    HourCompetitionPopup& Init(std::shared_ptr<HourCompetitionCtl> newCtl);

private:
    void UpdateTimer();
};

class HourCompetitionFinishedPopup : public HourCompetitionScreen {
public:
    static constexpr UseTemplate useTemplate{"HourCompetitionFinishedPopup"};
    Ref<HourCompetitionTable> table;
    Ref<Label> noInternetTxt;
    Ref<Btn> closeBtn; // shown only if there is no table
    Ref<BtnTextRich> claimContinueBtn;
    FIELDS_ON(HourCompetitionScreen, table, noInternetTxt, closeBtn, claimContinueBtn)
    HourCompetitionFinishedPopup& Init(std::shared_ptr<HourCompetitionCtl> newCtl);

private:
    Task<> Load();
    void OnMainBtnClick();
    bool CanReceiveReward() const;
    int place = 0; // the player's place in the table; 0 until a table is loaded
};

class HourCompetitionInfoScreen : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"HourCompetitionInfoScreen"};
    Ref<Label> titleText, firstText, secondText, thirdText, unlimitedLifeText;
    Ref<Image> target;
    Ref<Btn> selfBtn; // covers the whole screen
    FIELDS_ON(CommonPopup, titleText, firstText, secondText, thirdText, unlimitedLifeText, target, selfBtn)
    HourCompetitionInfoScreen& Init(const HourCompetitionConfig& config);
};

// The panel beside the popup of a level: start the competition, see the current table, or collect the prize.
class HourCompetitionPanel : public ExtraPanel {
public:
    static constexpr UseTemplate useTemplate{"HourCompetitionPanel"};
    Ref<Label> titleTxt, noInternetTxt, descriptionTxt, timerTxt, youFinishedFirstTxt;
    Ref<SceneObject> startPane, leaderboardPane, giftPane;
    Ref<Image> header;
    Ref<Btn> startBtn, claimBtn;
    Ref<HourCompetitionTable> table;
    FIELDS(titleTxt, noInternetTxt, descriptionTxt, timerTxt, youFinishedFirstTxt, startPane, leaderboardPane, giftPane, header, startBtn,
           claimBtn, table)
    HourCompetitionPanel& Init(std::shared_ptr<HourCompetitionCtl> newCtl);

private:
    void UpdateState();
    Task<> LoadTable();
    Task<> CheckPrize();
    void OnStartClicked();
    Task<> Begin();
    std::shared_ptr<HourCompetitionCtl> ctl;
    std::optional<HourCompetitionState> prevState;
};
