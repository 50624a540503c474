#include "competitions/BoatRaceSmallScreens.h"
#include "competitions/BoatRacePopup.h"
#include "competitions/CompetitionUi.h"
#include "foundation/Log.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/sound/Sounds.h"

static const Log logger = Log::create<BoatRacePanel>();

static SpriteRef Chest(int place) {
    static constexpr const char* chests[] = {"chest-gold", "chest-silver", "chest-bronze"};
    return ResourcesHelper::LoadSprite(chests[place - 1]);
}

// ---- the town's button

// Repeats the request for the table until it succeeds. The table is needed in two cases. If the player has reached the finish, it
// shows whether they have won a prize. If the race still runs after the event's `pass` time, it shows whether a prize can still
// be won.
static Task<> AskForPlace(std::shared_ptr<BoatRaceCtl> ctl) {
    auto isOpen = [&] {
        return BoatRaceRules::IsPlaceOpen(ctl->EventStateOrNull()) ||
               (ctl->GetState() == BoatRaceState::active && ctl->eventMeta.IsPassed(ServerTime::GetUtcNow()));
    };
    while (isOpen()) {
        try {
            co_await ctl->UpdateScore({.ignoreRetryDelay = true});
            co_return;
        } catch (const Error&) {
            logger.info("The boat race's table can't be loaded:", std::current_exception());
        }
        co_await Seconds(60);
    }
}

void BoatRaceEventBtn::Init(App& newApp, UITaskManager& taskManager, const BundleEventMeta& meta, bool isWinScreen) {
    BaseInit(newApp, meta);
    ctl = std::make_shared<BoatRaceCtl>(newApp, taskManager, meta);
    onClick.Add(this, [this] { ctl->OnEventBtnClick(); });
    StartTimer(0.5f);
    if (!isWinScreen) Start(AskForPlace(ctl));
    UpdateState();
}
void BoatRaceEventBtn::UpdateState() {
    EventBtn::UpdateState();
    const DateTime now = ServerTime::GetUtcNow();
    const EventState* state = ctl->EventStateOrNull();
    if (!state || state->finished || (!HasPrize() && (now > eventMeta.end || (eventMeta.IsPassed(now) && !ctl->HasSession()))))
        DestroySelf();
}
std::string BoatRaceEventBtn::GetTextDataForPastTime() const { return ctl->TextOnceTimeIsUp(); }

void BoatRaceEventBtn::UpdateTimer() {
    EventBtn::UpdateTimer();
    const EventState* state = ctl->EventStateOrNull();
    if (!state) return;
    const auto place = ctl->GetCachedPlayerPrizePlace();
    prizeBox->object->SetActive(place.has_value());
    if (place) {
        prizeBox->sprite = Chest(*place);
        text->SetText(TextId::text_open.GetText());
    }
    const auto shown = state->GetLastPopupShownTime();
    const auto& race = state->boatRace.currentSession;
    ShowMark(race && race->endTime && shown && *shown < *race->endTime);
}
void BoatRaceEventBtn::RunWinAnim(const EventScores& scores) {
    if (const int gained = GainOf(scores); gained > 0) ShowGain(gained);
}

// ---- the popup for the start, the rules and the end

BoatRaceStartPopup& BoatRaceStartPopup::Init(std::shared_ptr<BoatRaceCtl> newCtl, BoatRaceStartType newType) {
    ctl = std::move(newCtl);
    type = newType;
    for (Btn* button : {closeBtn.get(), blackVeil.get()})
        button->onClick.Add(this, [this] {
            Sounds::PlayWindowClose();
            HideAndClose();
        });
    startBtn->onClick.Add(this, [this] { OnStartClicked(); });
    loadingIcon->SetActive(false);
    SetTexts();
    const bool isOver = type == BoatRaceStartType::end;
    int place = 0;
    for (auto* prize : object->GetAllInChildren<BoatRaceWinPlate>()) {
        prize->Init(ctl->app, ++place);
        prize->object->SetActive(!isOver);
    }
    if (isOver) descriptionTxt->GetRectTransform().SetAnchoredPosition({0, -115});
    InvokeRepeating(0, 0.5f, [this] { UpdateTimer(); });
    Initialized();
    return *this;
}
void BoatRaceStartPopup::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    CompetitionUi::PopupShown(ctl->app, ctl->eventMeta.id, ServerTime::GetUtcNow());
}
void BoatRaceStartPopup::SetTexts() {
    titleTxt->SetText(TextId::BoatRace_title.GetText());
    const std::string rules = TextId::BoatRace_beatLevels.GetText(BoatRaceConstants::levelsToWin);
    if (type == BoatRaceStartType::info) {
        descriptionTxt->SetText(rules);
        return startBtn->SetText(TextId::universal_playBtn.GetText());
    }
    if (type == BoatRaceStartType::end) {
        descriptionTxt->SetText(TextId::BoatRaceStartPopup_end.GetText());
        return startBtn->SetText(TextId::universal_continueBtn.GetText());
    }
    const BoatRaceEventState& race = ctl->EventStateOrNull()->boatRace;
    startBtn->SetText(TextId::Universal_start.GetText());
    if (race.lastSessionPlace)
        descriptionTxt->SetText(TextId::BoatRaceStartPopup_congrats.GetText(TextIdFn::Place(*race.lastSessionPlace).GetText()));
    else descriptionTxt->SetText(race.sessionsCount == 0 ? TextId::BoatRaceStartPopup_boatRaceStarted.GetText() + "\n" + rules : rules);
}
void BoatRaceStartPopup::UpdateTimer() {
    if (!ctl->EventStateOrNull()) return HideAndClose();
    timerTxt->SetText(CompetitionUi::TimerText(ctl->app, ctl->eventMeta, [&] { return ctl->TextOnceTimeIsUp(); }));
    if (type == BoatRaceStartType::start && ctl->eventMeta.IsPassed(ServerTime::GetUtcNow())) HideAndClose();
}
void BoatRaceStartPopup::OnStartClicked() {
    if (type == BoatRaceStartType::end) return HideAndClose();
    if (type == BoatRaceStartType::info) return HideAndClose([ctl = ctl] { CompetitionUi::OpenNextLevel(ctl->app); });
    if (CompetitionUi::AskForNick(ctl->app, *this)) return;
    loadingIcon->SetActive(true);
    startBtn->object->SetActive(false);
    Start(BeginRace());
}
// The server's reply may take minutes. A player who doesn't want to wait can close the popup.
Task<> BoatRaceStartPopup::BeginRace() {
    const bool begun = co_await ctl->StartCompetition(BoatRaceStartContext::manual);
    if (State() != UITaskState::running) co_return;
    HideAndClose([ctl = ctl, begun] { begun ? ctl->ShowMainPopup() : ctl->ShowNoInternet(); });
}

// ---- beside the popup of a level

void BoatRaceLeaderboardSmallItem::FillInfo(App& app, const CompetitionTableRow& usr, int place, AvatarCache& avatars) {
    static constexpr const char* plates[] = {"medal-gold-small", "medal-silver-small", "medal-bronze-small", "rank-plate"};
    scoreTxt->SetText(fmt::format("{}/{}", usr.score, BoatRaceConstants::levelsToWin));
    placeText->SetText(CompetitionUi::PlaceText(usr, place));
    medal->sprite = ResourcesHelper::LoadSprite(plates[usr.score > 0 ? std::min(place, 4) - 1 : 3]);
    transform->SetSiblingIndex(place - 1);
    CompetitionUi::ShowAvatar(app, usr, avatars, *playerIcon, playerLoadingIcon.get());
}

BoatRacePanel& BoatRacePanel::Init(std::shared_ptr<BoatRaceCtl> newCtl) {
    ctl = std::move(newCtl);
    titleTxt->SetText(TextId::BoatRace_title.GetText());
    descriptionTxt->SetText(TextId::Competition_join.GetText());
    noInternetTxt->SetText(TextId::connection_error_title.GetText());
    startBtn->SetText(TextId::Universal_start.GetText());
    claimBtn->SetText(TextId::universal_claimBtn.GetText());
    for (SceneObject* hidden : {loadingIcon.get(), leaderboardItemsPane.get(), noInternetTxt->object}) hidden->SetActive(false);
    startBtn->onClick.Add(this, [this] { OnStartClicked(); });
    claimBtn->onClick.Add(this, [this] { CloseHostAndOpenRace(); });
    ShowPane();
    if (leaderboardPanel->IsActive()) Start(LoadTable());
    InvokeRepeating(0, 0.1f, [this] { UpdateTimer(); });
    return *this;
}
void BoatRacePanel::ShowPane() {
    const auto place = ctl->GetCachedPlayerPrizePlace();
    const BoatRaceState state = ctl->GetState();
    rewardPanel->SetActive(place.has_value());
    leaderboardPanel->SetActive(!place && ctl->HasSession() && state != BoatRaceState::notStarted);
    startPanel->SetActive(!place && state == BoatRaceState::notStarted);
    if (!place) return;
    rewardTxt->SetText(TextId::Competition_winPlace.GetText(TextIdFn::Place(*place).GetText()));
    rewardBox->sprite = Chest(*place);
}
void BoatRacePanel::UpdateTimer() {
    if (ctl->GetState() == BoatRaceState::finished) {
        if (popup && popup->CanFinish()) popup->HideAndClose();
        return;
    }
    timerTxt->SetText(CompetitionUi::TimerText(ctl->app, ctl->eventMeta, [&] { return ctl->TextOnceTimeIsUp(); }));
}
Task<> BoatRacePanel::LoadTable() {
    loadingIcon->SetActive(true);
    GroupTable table;
    try {
        table = co_await ctl->UpdateScore({.ignoreRetryDelay = true});
    } catch (const Error&) {
        logger.info("The boat race's table can't be loaded:", std::current_exception());
        table = ctl->GetCachedCompetitors();
    }
    loadingIcon->SetActive(false);
    ShowPane(); // the race may have ended while the table was loading
    noInternetTxt->object->SetActive(table.empty());
    leaderboardItemsPane->SetActive(!table.empty());
    CompetitionUi::PrepareCompetitors(ctl->app, table);
    size_t next = 0;
    for (size_t i = 0; i < table.size(); ++i) {
        const bool isSelf = table[i].userId == ctl->app.player().userId;
        if (!isSelf && next == opponents.size()) continue;
        (isSelf ? *self : *opponents[next++]).FillInfo(ctl->app, table[i], static_cast<int>(i) + 1, ctl->avatarCache);
    }
    for (; next < opponents.size(); ++next) opponents[next]->object->SetActive(false);
}
void BoatRacePanel::OnStartClicked() {
    if (CompetitionUi::AskForNick(ctl->app, *popup)) return;
    startBtn->object->SetActive(false);
    loadingIcon->SetActive(true);
    Start(BeginRace());
}
Task<> BoatRacePanel::BeginRace() {
    const bool begun = co_await ctl->StartCompetition(BoatRaceStartContext::panel);
    while (popup->State() == UITaskState::shaded) co_await NextFrame(); // waits while a booster's popup covers this one
    if (popup->State() != UITaskState::running) co_return;
    if (begun) CloseHostAndOpenRace();
    else popup->HideAndClose([ctl = ctl] { ctl->ShowNoInternet(); });
}
void BoatRacePanel::CloseHostAndOpenRace() {
    popup->HideAndClose([ctl = ctl] { ctl->ShowMainPopup(); });
}
