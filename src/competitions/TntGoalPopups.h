#pragma once
#include "competitions/TournamentCtl.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Btn.h"

// Shows the progress towards the first goal. Once it is reached, the goal's prize flies to `prizeTarget`, and the player joins the
// tournament.
class TntMinGoalTaskPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TntMinGoalTaskPopup"};
    Ref<Btn> closeBtn, continueBtn;
    Ref<Label> title, description, progressText, timerText;
    Ref<Slider> progress;
    Ref<Image> task, background, prizeIcon;
    Ref<RectTransform> prizeTarget;
    float prizeFlyDuration = 1; // seconds
    FIELDS_ON(CommonPopup, closeBtn, continueBtn, title, description, progressText, timerText, progress, task, background, prizeIcon,
              prizeTarget, prizeFlyDuration)
    Listeners<> onMinGoalComplete;

    TntMinGoalTaskPopup& Init(std::shared_ptr<TournamentCtl> newCtl);

protected:
    void BeforeFirstShow() override;

private:
    std::shared_ptr<TournamentCtl> ctl;
};

// Moves the icon to the target in an arc, and puts it back in its place afterwards.
Task<> FlyPrize(Transform& icon, const Transform& target, float seconds);

// ---- how a tournament works

class LeagueItem : public Component {
public:
    Ref<Image> icon;
    Ref<Label> text;
    Ref<SceneObject> stroke; // frame around the player's own league
    FIELDS(icon, text, stroke)
};

class TntTutorialBasicPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TntTutorialBasicPopup"};
    Ref<Btn> closeBtn, continueBtn, btnInfo;
    Ref<Label> title, description, hint, timerText;
    Ref<Transform> content;
    Ref<LeagueItem> leagueItemTemplate;
    Ref<Image> background;
    FIELDS_ON(CommonPopup, closeBtn, continueBtn, btnInfo, title, description, hint, timerText, content, leagueItemTemplate, background)
    TntTutorialBasicPopup& Init(std::shared_ptr<TournamentCtl> newCtl);

private:
    std::shared_ptr<TournamentCtl> ctl;
};

// A lesson in pictures: about the player's goals, the group's goals or the leagues. Each has a template with its texts; the
// code only fills in what is collected.
class TntTutorialStepsPopup : public CommonPopup {
public:
    Ref<Btn> closeBtn, okBtn;
    std::vector<Ref<Label>> aboutTarget; // texts that name what is collected
    std::vector<Ref<Image>> targets;
    FIELDS_ON(CommonPopup, closeBtn, okBtn, aboutTarget, targets)
    static TntTutorialStepsPopup& Create(std::string_view path, TournamentTarget target) {
        return Templates::Create<TntTutorialStepsPopup>(path).Init(target);
    }
    TntTutorialStepsPopup& Init(TournamentTarget target);
};

// Says that the player moves to another league, or has won the highest league.
class TntLeaguePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TntLeaguePopup"};
    Ref<Btn> okBtn;
    Ref<Label> leagueName, title, description;
    Ref<Image> icon;
    Ref<SceneObject> feast; // festive decoration, hidden if the player moves to a lower league
    FIELDS_ON(CommonPopup, okBtn, leagueName, title, description, icon, feast)
    TntLeaguePopup& Init(TournamentRules::LeagueNews news, int oldLeagueNum);
};
