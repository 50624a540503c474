#pragma once
#include "events/competitions/TournamentCtl.h"
#include "ui/screens/CommonPopup.h"
#include "ui/widgets/Btn.h"

// How far the goal is that brings the player into the tournament. Once it is reached the gift flies off.
class TntMinGoalTaskPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TntMinGoalTaskPopup"};
    Ref<Btn> closeBtn, continueBtn;
    Ref<Label> title, description, progressText, timerText;
    Ref<Slider> progress;
    Ref<Image> task, background, prizeIcon;
    Ref<RectTransform> prizeTarget;
    float prizeFlyDuration = 1;                         // seconds
    FIELDS_ON(CommonPopup, closeBtn, continueBtn, title, description, progressText, timerText, progress, task, background, prizeIcon, prizeTarget, prizeFlyDuration)
    Listeners<> onMinGoalComplete;

    TntMinGoalTaskPopup& Init(std::shared_ptr<TournamentCtl> newCtl);

protected:
    void BeforeFirstShow() override;

private:
    std::shared_ptr<TournamentCtl> ctl;
};

// Flies from where it is to a point, on an arch, and is back at its place afterwards.
Task<> FlyPrize(Transform& icon, const Transform& target, float seconds);

// ---- how a tournament works

class LeagueItem : public Component {
public:
    Ref<Image> icon;
    Ref<Label> text;
    Ref<SceneObject> stroke;                            // the player's own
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

// Steps with pictures: of the goals for the player or the group, and of the leagues. Each has a template with its texts; where
// one speaks of what is collected, the code fills that in.
class TntTutorialStepsPopup : public CommonPopup {
public:
    Ref<Btn> closeBtn;
    std::vector<Ref<Label>> aboutTarget;                // texts with a place for it
    std::vector<Ref<Image>> targets;
    FIELDS_ON(CommonPopup, closeBtn, aboutTarget, targets)
    static TntTutorialStepsPopup& Create(std::string_view path, TournamentTarget target) { return Templates::Create<TntTutorialStepsPopup>(path).Init(target); }
    TntTutorialStepsPopup& Init(TournamentTarget target);
};

// The way to another league, or the top of all.
class TntLeaguePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TntLeaguePopup"};
    Ref<Btn> okBtn;
    Ref<Label> leagueName, title, description;
    Ref<Image> icon;
    Ref<SceneObject> feast;                             // not on the way down
    FIELDS_ON(CommonPopup, okBtn, leagueName, title, description, icon, feast)
    TntLeaguePopup& Init(TournamentRules::LeagueNews news, int oldLeagueNum);
};
