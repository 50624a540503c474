#include "competitions/TntGoalPopups.h"
#include "competitions/CompetitionUi.h"
#include "engine/draw/Canvas.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"

static std::string TimeLeft(const TournamentCtl& ctl) {
    return CompetitionUi::TimerText(ctl.app, ctl.eventMeta, [] { return TextId::competition_leaderboard_timerText.GetText(); });
}

Task<> FlyPrize(Transform& icon, const Transform& target, float seconds) {
    Canvas& canvas = icon.object->Add<Canvas>(); // draws the icon in front of all other parts of its popup
    canvas.overrideSorting = true;
    canvas.sortingOrder = CanvasSortOrder::popup;
    Tweens::MoveX(&icon, target.Position().x, seconds).SetEase(Ease::Linear);
    Tween arch = Tweens::MoveY(&icon, target.Position().y, seconds).SetEase(Ease::InBack);
    // The icon returns to its place even if no caller is waiting any more.
    arch.OnComplete([&icon, &canvas, home = icon.LocalPosition()] {
        icon.SetLocalPosition(home);
        SceneObject::Destroy(canvas);
    });
    co_await arch.Done();
}

// ---- the first goal

TntMinGoalTaskPopup& TntMinGoalTaskPopup::Init(std::shared_ptr<TournamentCtl> newCtl) {
    ctl = std::move(newCtl);
    const TournamentTarget target = ctl->Rules().target;
    const int goal = ctl->Rules().minGoal->goal, score = std::min(ctl->Score(), goal);
    progress->SetValue(static_cast<float>(score) / static_cast<float>(goal), false);
    progressText->SetText(fmt::format("{}/{}", score, goal));
    prizeIcon->object->SetActive(!ctl->Rules().minGoal->rewards.IsEmpty());
    task->sprite = TournamentLooks::Icon(target);
    background->sprite = TournamentLooks::Background(target);
    TournamentLooks::ShowTitle(*title, target);
    description->SetText(TextIdFn::MinGoalTaskPopupDescription(target).GetText());
    for (Btn* button : {closeBtn.get(), continueBtn.get(), blackVeil.get()})
        button->onClick.Add(this, [this, plays = button == continueBtn.get()] {
            if (ctl->IsFirstGoalDue()) return; // the popup closes by itself after the prize's flight
            HideAndClose([ctl = ctl, plays] {
                if (plays) CompetitionUi::OpenNextLevel(ctl->app);
            });
        });
    Initialized();
    return *this;
}
void TntMinGoalTaskPopup::BeforeFirstShow() {
    const EventState* state = ctl->EventStateOrNull();
    if (state && TournamentRules::HasJoined(*state)) return HideAndClose(); // the player has joined meanwhile
    CommonPopup::BeforeFirstShow();
    InvokeRepeating(0, 1, [this] {
        if (ctl->EventStateOrNull()) timerText->SetText(TimeLeft(*ctl));
    });
    CompetitionUi::PopupShown(ctl->app, ctl->eventMeta.id, ServerTime::GetUtcNow());
    if (!ctl->IsFirstGoalDue()) return;
    Start([](TntMinGoalTaskPopup& popup) -> Task<> {
        co_await Seconds(scaleTweenDuration);
        co_await FlyPrize(*popup.prizeIcon->transform, *popup.prizeTarget, popup.prizeFlyDuration);
        popup.prizeIcon->object->SetActive(false);
        popup.onMinGoalComplete();
        popup.HideAndClose();
    }(*this));
}

// ---- lessons

TntTutorialBasicPopup& TntTutorialBasicPopup::Init(std::shared_ptr<TournamentCtl> newCtl) {
    ctl = std::move(newCtl);
    const Tournament& rules = ctl->Rules();
    for (Btn* button : {closeBtn.get(), continueBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    TournamentLooks::ShowTitle(*title, rules.target);
    description->SetText(
        TextId::competition_target_tutorialBasicPopup_Description.GetText(TextIdFn::CompetitionTargetGoal(rules.target).GetText()));
    hint->SetText(TextIdFn::CompetitionTargetHint(rules.target).GetText());
    background->sprite = TournamentLooks::Background(rules.target);
    btnInfo->onClick.Add(this, [this] { GoIn(TntTutorialStepsPopup::Create("TntTutorialLeaguePopup", ctl->Rules().target)); });
    std::vector<int> leagues;
    for (const League& league : rules.leagues)
        if (league.num <= TournamentLooks::leagues) leagues.push_back(league.num);
    std::ranges::sort(leagues, std::greater());
    leagueItemTemplate->object->SetActive(false);
    for (int num : leagues) {
        auto& item = leagueItemTemplate->object->Copy(content.get()).Need<LeagueItem>();
        item.icon->sprite = TournamentLooks::League(num, false);
        item.text->SetText(TextIdFn::CompetitionLeague(num).GetText());
        item.stroke->SetActive(num == TournamentLooks::NamedLeague(ctl->LeagueNum()));
        item.object->SetActive(true);
    }
    InvokeRepeating(0, 1, [this] {
        if (ctl->EventStateOrNull()) timerText->SetText(TimeLeft(*ctl));
    });
    Initialized();
    return *this;
}

TntTutorialStepsPopup& TntTutorialStepsPopup::Init(TournamentTarget target) {
    for (Btn* button : {closeBtn.get(), okBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    for (auto& label : aboutTarget) {
        auto& text = LocalizedText::Of(*label);
        const std::string sentence = text.Data().TextData.front().text;
        text.Initialize(UILocalizedTextData::WithReplaceTextId(sentence, "{1}", TextIdFn::CompetitionTargetGoal(target).Key()));
    }
    for (auto& image : targets) image->sprite = TournamentLooks::Icon(target);
    Initialized();
    return *this;
}

// ---- leagues

TntLeaguePopup& TntLeaguePopup::Init(TournamentRules::LeagueNews news, int oldLeagueNum) {
    using News = TournamentRules::LeagueNews;
    const int num = TournamentLooks::NamedLeague(oldLeagueNum + (news == News::up) - (news == News::down));
    icon->sprite = TournamentLooks::League(num, true);
    leagueName->SetText(TextIdFn::CompetitionLeague(num).GetText());
    const auto [head, text] =
        news == News::king ? std::pair(&TextId::competition_leagueKingPopup_title, &TextId::competition_leagueKingPopup_description)
        : news == News::up
            ? std::pair(&TextId::competition_leagueIncreasePopup_Title, &TextId::competition_leagueIncreasePopup_Description)
            : std::pair(&TextId::competition_leagueDecreasePopup_Title, &TextId::competition_leagueDecreasePopup_Description);
    title->SetText(head->GetText());
    description->SetText(text->GetText());
    feast->SetActive(news != News::down);
    for (Btn* button : {okBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}
