#include "competitions/TournamentCtl.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Leagues.h"
#include "competitions/CompetitionUi.h"
#include "competitions/Competitions.h"
#include "competitions/TntGoalPopups.h"
#include "competitions/TntLeaderboard.h"
#include "foundation/EvtType.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/People.h"
#include "ui/sound/Sounds.h"
#include "ui/tasks/SimpleUITask.h"

static const Log logger = Log::create<TournamentCtl>();

namespace TournamentLooks {
SpriteRef Icon(TournamentTarget target) { return ResourcesHelper::LoadSprite("target-" + EnumName(target)); }
SpriteRef Background(TournamentTarget target) { return ResourcesHelper::LoadSprite("target-" + EnumName(target) + "-background"); }
SpriteRef League(int num, bool isLarge) {
    return ResourcesHelper::LoadSprite(fmt::format("league-{}{}", NamedLeague(num), isLarge ? "-large" : ""));
}
SpriteRef Chest(int number) {
    static constexpr const char* chests[] = {"chest-gold", "chest-silver", "chest-bronze", "chest-blue"};
    return ResourcesHelper::LoadSprite(chests[std::clamp(number, 0, 3)]);
}
void ShowTitle(Label& title, TournamentTarget target) {
    const bool isRed = target == TournamentTarget::redGem;
    title.SetText(TextIdFn::CompetitionTargetTitle(target).GetText());
    title.SetLook(isRed ? "ribbon" : "sky ribbon");
    title.transform->Parent()->object->Need<Image>().sprite = ResourcesHelper::LoadSprite(isRed ? "ribbon" : "ribbon-sky");
}
}

TournamentCtl::TournamentCtl(App& app, UITaskManager& taskManager, const BundleEventMeta& meta)
    : app(app),
      eventMeta(meta),
      taskManager(taskManager) {}

const EventState* TournamentCtl::EventStateOrNull() const { return app.player().bundleEvents.GetOrNull(eventMeta.id); }
const ActiveTournament* TournamentCtl::Active() const { return app.player().tournaments.GetActive(eventMeta.id); }
std::optional<League> TournamentCtl::OwnLeague() const {
    return Leagues::Find(Rules(), app.player().tournaments.GetPersistentLeagueNum(Rules().kind));
}
int TournamentCtl::LeagueNum() const {
    const auto league = OwnLeague();
    return league ? league->num : app.player().tournaments.GetPersistentLeagueNum(Rules().kind);
}
bool TournamentCtl::IsFirstGoalDue() const {
    const EventState* state = EventStateOrNull();
    return state && Score() >= Rules().minGoal->goal && !TournamentRules::HasJoined(*state);
}

bool TournamentCtl::DoesSomethingWait() const {
    const EventState* state = EventStateOrNull();
    return IsFirstGoalDue() || eventMeta.IsPassed(ServerTime::GetUtcNow()) ||
           (state && Rules().GetReachedPersonalGoalRewardToTake(Score(), *state));
}

Task<GroupTable> TournamentCtl::LoadTable(bool ignoreRetryDelay) {
    if (!Active() || !Active()->groupId) throw InvalidOperationError("The player has no group yet");
    GroupService& service = Competitions::Of(app).Service(eventMeta);
    co_await service.LazyUpdateScoreTable(std::to_string(*Active()->groupId), Score(),
                                          {.ignoreRetryDelay = ignoreRetryDelay, .notBefore = eventMeta.pass});
    co_return LastTable();
}
GroupTable TournamentCtl::LastTable() const {
    if (!Active() || !Active()->groupId) return {};
    return TournamentRules::WithoutCheaters(
        Competitions::Of(app).Service(eventMeta).GetSortedTable(std::to_string(*Active()->groupId), Score()), app.player().userId);
}
Task<bool> TournamentCtl::InitGroup() {
    if (!Active() || !Active()->groupId) co_return true;
    try {
        const int place = GroupTables::PlaceOf(co_await LoadTable(false), app.player().userId);
        if (place > 0 && !Active()->position) app.commandsOld->Execute(UpdatePlayerPositionCommand{place - 1, eventMeta.id});
    } catch (const Error&) { // the next try may succeed
        co_return false;
    }
    co_return true;
}

// ---- popups

void TournamentCtl::OnEventBtnClick() {
    Sounds::PlayClick();
    const EventState* state = EventStateOrNull();
    if (state) taskManager.EnqueueNullable(TournamentRules::HasJoined(*state) ? LeaderboardOrProfile() : MinGoalPopup());
}
UITaskRef TournamentCtl::MaybeOpenFirstPopups() { return IsFirstGoalDue() ? MinGoalPopup() : UITaskRef(); }
UITaskRef TournamentCtl::EditProfileIfNeeded() {
    return app.player().social.IsFilled() ? UITaskRef() : UITaskRef(app.Get<ProfilePopups>().CreateEditProfile(app));
}
UITaskRef TournamentCtl::LeaderboardOrProfile() {
    const UITaskRef profile = EditProfileIfNeeded();
    return profile ? profile : LeaderboardPopup();
}
UITaskRef TournamentCtl::LeaderboardPopup() { return Templates::Create<TntLeaderboardPopup>().Init(shared_from_this()); }
UITaskRef TournamentCtl::TutorialBasic() { return Templates::Create<TntTutorialBasicPopup>().Init(shared_from_this()); }

std::vector<Reward> TournamentCtl::PrizeOf(const UnresolvedRewardList& rewardList, int goal) const {
    const EventState* state = EventStateOrNull();
    return state ? state->Draw(rewardList, goal) : rewardList.Resolve();
}
UITaskRef TournamentCtl::TakeGoal(const UnresolvedRewardList& rewardList, int goal, PrizeBoxType box) {
    static constexpr const char* skins[] = {"blue_box", "bronze_box", "box_silver", "box_gold"};
    const std::vector<Reward> rewards = PrizeOf(rewardList, goal);
    app.commandsOld->Execute(TransferTournamentGoalRewardsCommand{rewards, *EventStateOrNull(), goal});
    if (rewards.empty()) return {};
    auto& screen = Templates::Create<BlueBoxRewardsScreen>().Init(app, rewards, {}, {}, skins[static_cast<size_t>(box)]);
    Templates::Load("TntGoalCompleteText").Copy(screen.titleTxt->transform->Parent());
    screen.flight->panels->SetLocalPosition({0, 88}); // the cards land below the text that was just added
    LocalizedText::Of(*screen.okBtn->object->GetInChildren<Label>()).Initialize(TextId::competition_minGoalTaskComplete_claimBtn);
    return screen;
}

// Returns the popup that shows the first goal. Once that goal is reached, more screens follow the popup: the box with the goal's
// reward, the choice of name and face, the tutorial and the group's table.
UITaskRef TournamentCtl::MinGoalPopup() {
    if (!enabled) return {};
    auto& popup = Templates::Create<TntMinGoalTaskPopup>().Init(shared_from_this());
    popup.onMinGoalComplete.Add(this, [this, popup = Ref<TntMinGoalTaskPopup>(&popup)] {
        if (!enabled) return;
        const GoalReward& goal = *Rules().minGoal;
        UITaskRef chain = UITaskTools::AndThenNullable(UITaskRef(popup), TakeGoal(goal.rewards, goal.goal, PrizeBoxType::Blue));
        chain = UITaskTools::AndThen(chain, [self = shared_from_this()] { self->onJoined(); });
        chain = UITaskTools::AndThenNullableFn(chain, [self = shared_from_this()] { return self->EditProfileIfNeeded(); });
        chain = UITaskTools::AndThenNullableFn(chain, [self = shared_from_this()] { return self->TutorialBasic(); });
        UITaskTools::AndThenNullableFn(chain, [self = shared_from_this()] { return self->LeaderboardPopup(); });
    });
    return popup;
}

// ---- the town's button

void TournamentEventBtn::Init(App& newApp, UITaskManager& taskManager, const BundleEventMeta& meta, bool isWinScreen) {
    BaseInit(newApp, meta);
    Begin(taskManager);
    UpdateState();
    if (isWinScreen) return;
    onClick.Add(this, [this] { ctl->OnEventBtnClick(); });
    StartTimer(1);
}
// Makes a new controller for the event as it is now. Popups that are open keep the old one.
void TournamentEventBtn::Begin(UITaskManager& taskManager) {
    ctl = std::make_shared<TournamentCtl>(*app, taskManager, eventMeta);
    ctl->onJoined.Add(this, [this] { UpdateState(); });
    rootClickable->SetSprite(ResourcesHelper::LoadSprite(TokenOf(eventMeta)));
}
void TournamentEventBtn::UpdateFromAdm() {
    if (!TournamentRules::HasFirstGoal(eventMeta)) return DestroySelf();
    Begin(ctl->taskManager);
    UpdateState();
}
// Until the player has joined, the button shows the progress towards the first goal; then the time left.
void TournamentEventBtn::UpdateState() {
    EventProgressBtn::UpdateState();
    const EventState* state = ctl->EventStateOrNull();
    if (!state || state->finished) return DestroySelf();
    const bool hasJoined = TournamentRules::HasJoined(*state);
    tileContainer->SetActive(hasJoined);
    progressContainer->SetActive(!hasJoined);
    if (!hasJoined) ShowProgress(std::min(ctl->Score(), Goal()), Goal());
}
void TournamentEventBtn::UpdateTimer() {
    EventProgressBtn::UpdateTimer();
    const EventState* state = ctl->EventStateOrNull();
    const DateTime now = ServerTime::GetUtcNow();
    if (!state || state->finished || (eventMeta.IsPassed(now) && !TournamentRules::HasPlace(eventMeta, *state, app->player())))
        return DestroySelf();
    ShowMark(ctl->DoesSomethingWait(), true);
}
std::string TournamentEventBtn::GetTextDataForPastTime() const { return TextId::competition_leaderboard_timerText.GetText(); }

int TournamentEventBtn::ScoreBefore(const EventScores& scores) const { return std::max(ctl->Score() - GainOf(scores), 0); }
void TournamentEventBtn::SetWinScreenMode(const EventScores& scores) {
    rootClickable->SetInteractable(false);
    HideMark();
    if (TournamentRules::HasJoined(*ctl->EventStateOrNull())) text->SetText(GetTimerText(ServerTime::GetUtcNow()));
    else ShowProgress(std::min(ScoreBefore(scores), Goal()), Goal());
}
void TournamentEventBtn::RunWinAnim(const EventScores& scores) {
    const int gained = GainOf(scores);
    if (gained < 1) return;
    ShowWhatWasCollected(TournamentLooks::Icon(ctl->Rules().target));
    RunGain(gained, std::min(ScoreBefore(scores), Goal()), std::min(ctl->Score(), Goal()), Goal(), [] {});
}
