#pragma once
#include "competitions/BoatRaceCtl.h"
#include "events/core/EventProgressBtn.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/SmallViews.h"
#include "ui/widgets/TownBtn.h"

// The small screens that lead to a boat race: the town's button, the popup that starts one, and the panel beside the popup of a level.

class BoatRaceEventBtn : public EventGainBtn {
public:
    static constexpr UseTemplate useTemplate{"BoatRaceEventBtn"};
    Ref<Image> prizeBox; // shown while a prize is waiting
    FIELDS_ON(EventGainBtn, prizeBox)

    void Init(App& newApp, UITaskManager& taskManager, const BundleEventMeta& meta, bool isWinScreen);
    void UpdateState() override;
    void RunWinAnim(const EventScores& scores) override;
    void UpdateFromAdm() override { ctl = std::make_shared<BoatRaceCtl>(*app, ctl->taskManager, eventMeta); }
    std::string GetTextDataForPastTime() const override;
    ExtraPanelProvider* SidePanel() override { return ctl->GetState() == BoatRaceState::finished ? nullptr : ctl.get(); }

protected:
    void UpdateTimer() override;
    bool HasPrize() const override { return ctl->GetCachedPlayerPrizePlace() || BoatRaceRules::IsPlaceOpen(ctl->EventStateOrNull()); }

private:
    std::shared_ptr<BoatRaceCtl> ctl;
};

class BoatRaceStartPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BoatRaceStartPopup"};
    Ref<Label> titleTxt, timerTxt, descriptionTxt;
    Ref<BtnTextRich> startBtn;
    Ref<Btn> closeBtn;
    Ref<SceneObject> loadingIcon;
    FIELDS_ON(CommonPopup, titleTxt, timerTxt, descriptionTxt, startBtn, closeBtn, loadingIcon)

    BoatRaceStartPopup& Init(std::shared_ptr<BoatRaceCtl> newCtl, BoatRaceStartType newType);

protected:
    void BeforeFirstShow() override;

private:
    void SetTexts();
    void UpdateTimer();
    void OnStartClicked();
    Task<> BeginRace();
    std::shared_ptr<BoatRaceCtl> ctl;
    BoatRaceStartType type{};
};

class BoatRaceLeaderboardSmallItem : public Component {
public:
    Ref<Image> playerIcon, medal;
    Optional<SceneObject> playerLoadingIcon;
    Ref<Label> placeText, scoreTxt;
    FIELDS(playerIcon, medal, playerLoadingIcon, placeText, scoreTxt)
    void FillInfo(App& app, const CompetitionTableRow& usr, int place, AvatarCache& avatars);
};

// The panel beside the popup of a level. It has three panes and shows one of them: start a race, the current table, collect the prize.
class BoatRacePanel : public ExtraPanel {
public:
    static constexpr UseTemplate useTemplate{"BoatRacePanel"};
    Ref<Label> titleTxt, descriptionTxt, timerTxt, noInternetTxt;
    Ref<SceneObject> startPanel, leaderboardPanel, rewardPanel, loadingIcon, leaderboardItemsPane;
    Ref<BtnTextRich> startBtn, claimBtn;
    std::vector<Ref<BoatRaceLeaderboardSmallItem>> opponents;
    Ref<BoatRaceLeaderboardSmallItem> self;
    Ref<Label> rewardTxt;
    Ref<Image> rewardBox;
    FIELDS(titleTxt, descriptionTxt, timerTxt, noInternetTxt, startPanel, leaderboardPanel, rewardPanel, loadingIcon, leaderboardItemsPane,
           startBtn, claimBtn, opponents, self, rewardTxt, rewardBox)

    BoatRacePanel& Init(std::shared_ptr<BoatRaceCtl> newCtl);

private:
    void ShowPane();
    void UpdateTimer();
    Task<> LoadTable();
    void OnStartClicked();
    Task<> BeginRace();
    void CloseHostAndOpenRace();
    std::shared_ptr<BoatRaceCtl> ctl;
};
