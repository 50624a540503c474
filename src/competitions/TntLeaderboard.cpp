#include "competitions/TntLeaderboard.h"
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Leagues.h"
#include "commands/sync/ServerCommands.h"
#include "competitions/CompetitionUi.h"
#include "foundation/Log.h"
#include "foundation/time/TimeFormat.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create("Tournaments");

// ---- a pane with goals

float TntGoalProgressView::CalculateProgress(size_t step, float progress) const {
    const size_t last = prizesSlider.size() - 1;
    const float start = prizesSlider[std::min(step, last)], end = step < last ? prizesSlider[step + 1] : 1;
    return start + std::clamp(progress, 0.0f, 1.0f) * (end - start);
}
void TntGoalProgressView::ShowCount(int score, int max) { goalCountTxt->SetText(fmt::format("{}/{}", score, max)); }
void TntGoalProgressView::Show(const GoalLadder& ladder, int score) {
    if (ladder.goals.empty()) return; // a tournament may have no personal or no group goals
    const GoalReward* next = ladder.Next();
    const int max = next ? next->goal : ladder.Max();
    const size_t taken = ladder.Taken();
    for (size_t i = 0; i < goalCheckIcons.size(); ++i) goalCheckIcons[i]->SetActive(i < taken);
    for (size_t i = 0; i < goalIcons.size(); ++i) goalIcons[i]->object->SetActive(i < ladder.goals.size());
    goalSlider->SetValue(CalculateProgress(taken, static_cast<float>(score) / static_cast<float>(max)), false);
    ShowCount(score, max);
}
Task<> TntGoalProgressView::Animate(GoalLadder ladder, int from, int to) {
    Show(ladder, from);
    if (from == to) co_return;
    const int max = ladder.Next() ? ladder.Next()->goal : ladder.Max();
    const size_t taken = ladder.Taken();
    co_await Tweens::Between(this, static_cast<float>(from), static_cast<float>(to), animationDuration, [this, max, taken](float score) {
        goalSlider->SetValue(CalculateProgress(taken, score / static_cast<float>(max)), false);
        ShowCount(static_cast<int>(score + 0.01f), max);
    }).Done();
}

// ---- the popup

TntLeaderboardPopup& TntLeaderboardPopup::Init(std::shared_ptr<TournamentCtl> newCtl) {
    ctl = std::move(newCtl);
    Initialized();
    return *this;
}

void TntLeaderboardPopup::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    const Tournament& rules = ctl->Rules();
    if (!ctl->app.player().tournaments.GetPersistent(rules.kind))
        ctl->app.commands->ExecuteOrFail(InitPersistentTournamentCommand{rules.kind});
    for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { Close(); });
    infoBtn->onClick.Add(this, [this] { GoIn(ctl->TutorialBasic()); });
    TournamentLooks::ShowTitle(*headerTxt, rules.target);
    leagueIcon->sprite = TournamentLooks::League(ctl->LeagueNum(), false);
    leagueName->SetText(TextIdFn::CompetitionLeague(TournamentLooks::NamedLeague(ctl->LeagueNum())).GetText());
    description->object->SetActive(!ctl->eventMeta.IsPassed(ServerTime::GetUtcNow()));
    InitGoalPane(*personalGoal, rules.personalGoals, "TntTutorialGoalsPersonalPopup");
    InitGoalPane(*groupGoal, rules.groupGoals, "TntTutorialGoalsGroupPopup");
    InvokeRepeating(0, 1, [this] {
        if (ctl->EventStateOrNull())
            timer->SetText(TimeFormatUtils::WithClock(
                CompetitionUi::TimerText(ctl->app, ctl->eventMeta, [] { return TextId::competition_leaderboard_timerText.GetText(); })));
    });
    CompetitionUi::PopupShown(ctl->app, ctl->eventMeta.id, ServerTime::GetUtcNow());
    Start(LoadTable());
}
void TntLeaderboardPopup::InitGoalPane(TntGoalProgressView& pane, const std::vector<GoalReward>& goals, std::string_view lesson) {
    pane.object->SetActive(!goals.empty());
    pane.transform->SetLocalScale(0);
    pane.goalTaskIcon->sprite = TournamentLooks::Icon(ctl->Rules().target);
    pane.goalBtnInfo->onClick.Add(this, [this, lesson] { GoIn(TntTutorialStepsPopup::Create(lesson, ctl->Rules().target)); });
    for (size_t i = 0; i < std::min(goals.size(), pane.goalIcons.size()); ++i) {
        const std::vector<Reward> prize = ctl->PrizeOf(goals[i].rewards, goals[i].goal);
        pane.goalIcons[i]->onClick.Add(this, [this, anchor = pane.chestTooltipsAnchors[i].get(), prize] {
            CompetitionUi::ShowRewards(ctl->app, *anchor, TooltipArrowDirection::Left, prize, "", static_cast<int>(prize.size()));
        });
    }
}

bool TntLeaderboardPopup::IsInOtherGroup() const { return ctl->Active() && ctl->Active()->groupId != groupId; }
void TntLeaderboardPopup::OnUiEvent(const UIEvent& event) {
    if (!event.Is<GroupSetEvent>() || !ctl) return;
    if (IsInOtherGroup() || (users.empty() && !isLoading)) Start(LoadTable());
}

Task<> TntLeaderboardPopup::LoadTable() {
    if (news) news->Stop();
    news.reset();
    users.clear();
    table->object->SetActive(false);
    loadingIcon->SetActive(true);
    isLoading = true;
    const std::optional<int> asked = groupId = ctl->Active() ? ctl->Active()->groupId : std::nullopt;
    // Checked before the request, because a table that was requested before the end isn't final, even if it arrives after the end.
    const bool isAfterEnd = ctl->eventMeta.IsPassed(ServerTime::GetUtcNow());
    GroupTable loaded;
    bool isNew = true;
    try {
        loaded = co_await ctl->LoadTable(true);
    } catch (const Error&) {
        logger.info("The tournament's table can't be loaded:", std::current_exception());
        isNew = false;
        if (!isAfterEnd) loaded = ctl->LastTable();
    }
    if (asked != groupId) co_return; // the player has joined another group, whose table is being loaded
    users = std::move(loaded);
    isFinal = isNew && isAfterEnd;
    isLoading = false;
    const int place = GroupTables::PlaceOf(users, ctl->app.player().userId);
    if (users.empty()) co_return;
    if (place == 0) {
        logger.error(fmt::format("user with {} not found. group id {} league {}", ctl->app.player().userId,
                                 ctl->Active()->groupId.value_or(0), ctl->LeagueNum()));
        users.clear();
        co_return;
    }
    CompetitionUi::PrepareCompetitors(ctl->app, users);
    loadingIcon->SetActive(false);
    table->object->SetActive(true);
    const int from = ctl->Active()->position.value_or(place - 1);
    ctl->app.commandsOld->Execute(UpdatePlayerPositionCommand{place - 1, ctl->eventMeta.id});
    table->Show(ctl, users, from);
    if (State() == UITaskState::running && !news) news = Start(ShowNews());
}

// ---- showing what has changed

void TntLeaderboardPopup::Show(Callback onComplete) {
    CommonPopup::Show(std::move(onComplete));
    if (IsInOtherGroup()) Start(LoadTable());
    if (!users.empty() && !news) news = Start(ShowNews());
}
void TntLeaderboardPopup::Hide(Callback onComplete) {
    if (news) news->Stop();
    news.reset();
    // One pane leaves to the left, the other to the right.
    for (auto [pane, offset] : {std::pair(personalGoal.get(), -200.0f), {groupGoal.get(), 200.0f}}) {
        auto& rect = pane->GetRectTransform();
        const Vec2 home = rect.AnchoredPosition();
        Tweens::AnchorMoveX(&rect, home.x + offset, scaleTweenDuration).SetEase(Ease::InOutCubic).OnComplete([&rect, home] {
            rect.SetLocalScale(0);
            rect.SetAnchoredPosition(home);
        });
    }
    CommonPopup::Hide(std::move(onComplete));
}

Task<> TntLeaderboardPopup::ShowNews() {
    float delay = 0.2f;
    for (TntGoalProgressView* pane : {personalGoal.get(), groupGoal.get()}) {
        pane->transform->SetLocalScale(0);
        Tweens::Scale(pane->transform, 1, 0.25f).SetEase(Ease::OutBack).SetDelay(delay);
        delay += 0.2f;
    }
    personalGoal->Show(Ladder(ctl->Rules().personalGoals), ctl->Active()->oldPersonalScore);
    groupGoal->Show(Ladder(ctl->Rules().groupGoals), ctl->Active()->oldGroupScore);
    co_await Seconds(scaleTweenDuration + delay);
    co_await table->Climb();
    if (co_await ShowGoals()) co_return;
    co_await ShowFinalPrize();
}

// Fills the progress bars of the player and of the group at the same time, then opens the prize box of a goal that was reached.
// If both reached one, the group's box is opened when this popup is shown again. Returns whether a box was opened.
Task<bool> TntLeaderboardPopup::ShowGoals() {
    struct Pane {
        TntGoalProgressView& view;
        const std::vector<GoalReward>& goals;
        int from, score, to;
        const GoalReward* reached;
    };
    std::vector<Pane> panes;
    std::vector<Task<>> growing;
    for (auto [view, goals, from, score] :
         {std::tuple(personalGoal.get(), &ctl->Rules().personalGoals, ctl->Active()->oldPersonalScore, ctl->Score()),
          {groupGoal.get(), &ctl->Rules().groupGoals, ctl->Active()->oldGroupScore, TournamentRules::SumOf(users)}}) {
        if (goals->empty()) continue;
        const GoalReward* next = Ladder(*goals).Next();
        const bool isReached = next && next->goal <= score;
        panes.push_back({*view, *goals, from, score, isReached ? next->goal : score, isReached ? next : nullptr});
        growing.push_back(view->Animate(Ladder(*goals), std::min(from, panes.back().to), panes.back().to));
    }
    co_await WhenAll(std::move(growing));
    for (const Pane& pane : panes)
        if (&pane.view == personalGoal.get()) ctl->app.commandsOld->Execute(UpdateOldPersonalScoreCommand{pane.to, ctl->eventMeta.id});
        else ctl->app.commandsOld->Execute(UpdateOldGroupScoreCommand{pane.to, ctl->eventMeta.id});
    for (const Pane& pane : panes) {
        if (!pane.reached) continue;
        static constexpr PrizeBoxType boxes[] = {PrizeBoxType::Bronze, PrizeBoxType::Silver, PrizeBoxType::Gold, PrizeBoxType::Blue};
        const auto index = static_cast<size_t>(pane.reached - pane.goals.data());
        co_await FlyPrize(*pane.view.goalIcons[std::min(index, pane.view.goalIcons.size() - 1)]->transform, *prizeIconFlyTarget,
                          prizeFlyDuration);
        const UITaskRef box = ctl->TakeGoal(pane.reached->rewards, pane.reached->goal, boxes[std::min<size_t>(index, 3)]);
        if (!box) co_return co_await ShowGoals();
        GoIn(box);
        co_return true;
    }
    co_return false;
}

TournamentRules::End TntLeaderboardPopup::End() const {
    const EventState* state = ctl->EventStateOrNull();
    return isFinal && state ? TournamentRules::EndOf(ctl->eventMeta, *state, ctl->app.player(), users, ServerTime::GetUtcNow())
                            : TournamentRules::End();
}
Task<> TntLeaderboardPopup::ShowFinalPrize() {
    const LeagueReward* prize = End().prize;
    if (!prize) co_return;
    const int place = GroupTables::PlaceOf(users, ctl->app.player().userId);
    co_await FlyPrize(*table->VisibleOwnRow().present->transform, *prizeIconFlyTarget, prizeFlyDuration);
    static constexpr PrizeBoxType boxes[] = {PrizeBoxType::Gold, PrizeBoxType::Silver, PrizeBoxType::Bronze, PrizeBoxType::Blue};
    if (const UITaskRef box = ctl->TakeGoal(prize->rewards, TournamentRules::finalPrizeKey, boxes[std::min(place, 4) - 1])) GoIn(box);
}

// ---- closing

void TntLeaderboardPopup::Close() {
    Sounds::PlayWindowClose();
    if (CanFinish()) Finish();
    HideAndClose();
}
// Ends the tournament if the table on the screen is final and the player has no prize left to take.
void TntLeaderboardPopup::Finish() {
    if (!End().canFinish) return;
    using News = TournamentRules::LeagueNews;
    const int place = GroupTables::PlaceOf(users, ctl->app.player().userId);
    const auto league = ctl->OwnLeague();
    const News news = league ? TournamentRules::NewsOf(ctl->Rules(), *league, place) : News::none;
    ctl->app.commandsOld->Execute(FinishTournamentCommand{place, ctl->eventMeta});
    if (news != News::none) ctl->taskManager.Enqueue(Templates::Create<TntLeaguePopup>().Init(news, league->num));
}
