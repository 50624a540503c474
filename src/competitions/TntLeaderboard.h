#pragma once
#include "competitions/TntGoalPopups.h"
#include "competitions/TntTable.h"

// One of the two goal panes: a bar with a box at each goal.
class TntGoalProgressView : public Component {
public:
    std::vector<Ref<Btn>> goalIcons;
    std::vector<Ref<SceneObject>> goalCheckIcons;
    std::vector<Ref<RectTransform>> chestTooltipsAnchors;
    Ref<Slider> goalSlider;
    Ref<Label> goalCountTxt;
    Ref<Image> goalTaskIcon;
    Ref<Btn> goalBtnInfo;
    // The slider's values when 0, 1, 2 and 3 goals have just been reached.
    std::vector<float> prizesSlider{0.16f, 0.37f, 0.7f, 1};
    float animationDuration = 2; // seconds
    FIELDS(goalIcons, goalCheckIcons, chestTooltipsAnchors, goalSlider, goalCountTxt, goalTaskIcon, goalBtnInfo, prizesSlider,
           animationDuration)

    void Show(const GoalLadder& ladder, int score); // shows, without animation, the score that the player saw last
    Task<> Animate(GoalLadder ladder, int from, int to);
    float CalculateProgress(size_t step, float progress) const;

private:
    void ShowCount(int score, int max);
};

// Shows the group's table, both series of goals and, at the end, the prize. Whenever the popup is shown, it animates what has
// changed, in this order: the player's row climbs, the bars grow, a reached goal opens its box and, after the end, the box for
// the final place opens.
class TntLeaderboardPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TntLeaderboardPopup"};
    Ref<Btn> closeBtn, infoBtn;
    Ref<TntTable> table;
    Ref<TntGoalProgressView> personalGoal, groupGoal;
    Ref<Label> headerTxt, timer, leagueName, description;
    Ref<Image> leagueIcon;
    Ref<RectTransform> prizeIconFlyTarget;
    Ref<SceneObject> loadingIcon;
    float prizeFlyDuration = 0.5f; // seconds
    FIELDS_ON(CommonPopup, closeBtn, infoBtn, table, personalGoal, groupGoal, headerTxt, timer, leagueName, description, leagueIcon,
              prizeIconFlyTarget, loadingIcon, prizeFlyDuration)

    TntLeaderboardPopup& Init(std::shared_ptr<TournamentCtl> newCtl);
    void Show(Callback onComplete = {}) override;
    void Hide(Callback onComplete = {}) override;
    void OnUiEvent(const UIEvent& event) override;

protected:
    void BeforeFirstShow() override;

private:
    bool IsInOtherGroup() const; // another one than the shown table's
    Task<> LoadTable();
    // Animates what has changed. If another popup interrupts the animation, the next call of Show continues it.
    Task<> ShowNews();
    Task<bool> ShowGoals(); // true: a box has opened
    Task<> ShowFinalPrize();
    void InitGoalPane(TntGoalProgressView& pane, const std::vector<GoalReward>& goals, std::string_view lesson);
    void Close();
    void Finish();
    TournamentRules::End End() const;
    GoalLadder Ladder(const std::vector<GoalReward>& goals) const { return {goals, *ctl->EventStateOrNull()}; }

    std::shared_ptr<TournamentCtl> ctl;
    std::optional<int> groupId; // the group whose table is shown or being loaded
    GroupTable users;           // the members, highest score first
    bool isFinal = false;       // the table was loaded after the tournament's end
    bool isLoading = false;
    std::optional<Pending<>> news;
};
