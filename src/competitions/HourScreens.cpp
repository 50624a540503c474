#include "competitions/HourScreens.h"
#include "competitions/CompetitionUi.h"
#include "foundation/Log.h"
#include "foundation/time/TimeFormat.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/sound/Sounds.h"

using State_ = HourCompetitionState;
static const Log logger = Log::create<HourCompetitionTable>();

// ---- the town's button

void HourCompetitionEventBtn::Init(App& newApp, UITaskManager& taskManager, const BundleEventMeta& meta) {
    BaseInit(newApp, meta);
    ctl = std::make_shared<HourCompetitionCtl>(newApp, taskManager, meta);
    onClick.Add(this, [this] { ctl->OnEventBtnClick(); });
    LocalizedText::Of(*title).Initialize(HourCompetitionConfig::Of(meta).titleTextId);
    rootClickable->SetSprite(ResourcesHelper::LoadSprite(TokenOf(meta)));
    UpdateState();
    StartTimer(0.2f);
}
void HourCompetitionEventBtn::UpdateState() {
    if (!ctl->EventStateOrNull() || ctl->EventStateOrNull()->finished) return DestroySelf();
    EventBtn::UpdateState();
    collectRewardPane->SetActive(canCollectReward);
}
void HourCompetitionEventBtn::UpdateTimer() {
    const EventState* state = ctl->EventStateOrNull();
    const DateTime now = ServerTime::GetUtcNow();
    if (!state || state->finished || (eventMeta.IsPassed(now) && !state->GetStarted(eventMeta))) return DestroySelf();
    EventBtn::UpdateTimer();
    const bool isOver = eventMeta.IsCollectRewardState(*state, now);
    if (isOver) text->SetText((canCollectReward ? TextId::text_open : TextId::Universal_finish).GetText());
    if (!std::exchange(isChecking, true)) Start(CheckReward());
    const auto shown = state->GetLastPopupShownTime();
    ShowMark(state->GetStarted(eventMeta) && isOver && shown && *shown < *ctl->ActivePhaseEnd());
}
Task<> HourCompetitionEventBtn::CheckReward() {
    const auto asked = ctl; // the button may get another controller meanwhile
    try {
        canCollectReward = co_await asked->CanCollectReward();
        collectRewardPane->SetActive(canCollectReward);
    } catch (const Error&) { // the next check may succeed
    }
    isChecking = false;
}
void HourCompetitionEventBtn::RunWinAnim(const EventScores& scores) {
    if (const int gained = GainOf(scores); gained > 0) ShowGain(gained);
}

// ---- tables

void HourCompetitionLeaderboardItem::FillInfo(HourCompetitionCtl& ctl, const CompetitionTableRow& row, int place) {
    const bool isSelf = row.userId == ctl.app.player().userId, isFirst = place == 1, leads = isFirst && row.score > 0;
    background->sprite = ResourcesHelper::LoadSprite(isSelf ? "rank-row-own" : leads ? "rank-row-first" : "rank-row");
    medal->sprite = ResourcesHelper::LoadSprite(leads ? "medal-gold-small" : "rank-plate");
    scoreIcon->sprite = ResourcesHelper::LoadSprite(HourCompetitionConfig::Of(ctl.eventMeta).target);
    placeTxt->SetText(CompetitionUi::PlaceText(row, place));
    scoreTxt->SetText(std::to_string(row.score));
    const PlayerInfo info = CompetitionUi::ShowAvatar(ctl.app, row, ctl.avatarCache, *playerIcon, playerLoadingIcon.get());
    if (playerNameTxt) playerNameTxt->SetText(info.name);
    transform->SetSiblingIndex(place - 1);
    if (!firstPlaceGift) return;
    firstPlaceGift->object->SetActive(isFirst);
    firstPlaceGift->onClick.RemoveAll(this);
    firstPlaceGift->onClick.Add(this, [this, &app = ctl.app] {
        const auto& rewards = HourCompetitionConstants::FirstPlaceRewards();
        CompetitionUi::ShowRewards(app, *tooltipAnchor, TooltipArrowDirection::TopRight, rewards, "", static_cast<int>(rewards.size()));
    });
}

Task<int> HourCompetitionTable::Load(std::shared_ptr<HourCompetitionCtl> ctl) {
    leaderboardItemsPane->SetActive(false);
    loadingIcon->SetActive(true);
    GroupTable rows;
    try {
        rows = co_await ctl->UpdateScore(true);
    } catch (const Error&) {
        logger.info("The hour competition's table can't be loaded:", std::current_exception());
        co_return 0;
    }
    CompetitionUi::PrepareCompetitors(ctl->app, rows);
    size_t next = 0;
    for (size_t i = 0; i < rows.size(); ++i) {
        const bool isSelf = rows[i].userId == ctl->app.player().userId;
        if (isSelf || next < opponents.size()) (isSelf ? *self : *opponents[next++]).FillInfo(*ctl, rows[i], static_cast<int>(i) + 1);
    }
    for (; next < opponents.size(); ++next) opponents[next]->object->SetActive(false);
    leaderboardItemsPane->SetActive(true);
    loadingIcon->SetActive(false);
    co_return GroupTables::PlaceOf(rows, ctl->app.player().userId);
}

// ---- popups

void HourCompetitionScreen::InitTheme(std::shared_ptr<HourCompetitionCtl> newCtl) {
    ctl = std::move(newCtl);
    const HourCompetitionConfig& config = HourCompetitionConfig::Of(ctl->eventMeta);
    header->sprite = ResourcesHelper::LoadSprite(std::string(config.look) + "-header");
    panel->sprite = ResourcesHelper::LoadSprite(std::string(config.look) + "-panel");
    titleTxt->SetText(config.titleTextId.GetText());
}
void HourCompetitionScreen::CloseWith(Btn& button) {
    button.onClick.Add(this, [this] {
        Sounds::PlayWindowClose();
        HideAndClose();
    });
}
void HourCompetitionScreen::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    CompetitionUi::PopupShown(ctl->app, ctl->eventMeta.id, ServerTime::GetUtcNow());
}

HourCompetitionStartPopup& HourCompetitionStartPopup::Init(std::shared_ptr<HourCompetitionCtl> newCtl, bool newAutoOpen) {
    InitTheme(std::move(newCtl));
    autoOpen = newAutoOpen;
    CloseWith(*closeBtn);
    CloseWith(*blackVeil);
    startBtn->onClick.Add(this, [this] { OnStartBtnClick(); });
    loadingIcon->SetActive(false);
    descriptionTxt->SetText(TextId::HourCompetition_startDescription.GetText());
    InvokeRepeating(0, 0.5f, [this] {
        if (!ctl->EventStateOrNull() || ctl->eventMeta.IsPassed(ServerTime::GetUtcNow())) return HideAndClose();
        timerTxt->SetText(CompetitionUi::TimerText(ctl->app, ctl->eventMeta, [] { return std::string(); }));
    });
    Initialized();
    return *this;
}
void HourCompetitionStartPopup::OnStartBtnClick() {
    if (CompetitionUi::AskForNick(ctl->app, *this)) return;
    loadingIcon->SetActive(true);
    startBtn->object->SetActive(false);
    Start(Begin());
}
// The server's reply may take minutes. A player who doesn't want to wait can close the popup.
Task<> HourCompetitionStartPopup::Begin() {
    const bool begun =
        co_await ctl->StartCompetition(autoOpen ? HourCompetitionStartContext::autoStart : HourCompetitionStartContext::manual);
    if (State() != UITaskState::running) co_return;
    HideAndClose([ctl = ctl, begun] { begun ? ctl->ShowStartRewardScreenAndMainPopup() : ctl->ShowNoInternet(); });
}

HourCompetitionPopup& HourCompetitionPopup::Init(std::shared_ptr<HourCompetitionCtl> newCtl) {
    InitTheme(std::move(newCtl));
    CloseWith(*closeBtn);
    CloseWith(*blackVeil);
    infoBtn->onClick.Add(this,
                         [this] { GoIn(Templates::Create<HourCompetitionInfoScreen>().Init(HourCompetitionConfig::Of(ctl->eventMeta))); });
    Start(table->Load(ctl));
    InvokeRepeating(0, 0.5f, [this] { UpdateTimer(); });
    Initialized();
    return *this;
}
void HourCompetitionPopup::UpdateTimer() {
    const State_ state = ctl->GetState();
    if (state == State_::finished) return HideAndClose();
    timerTxt->SetText(TimeFormatUtils::GetTimerTextShort(ServerTime::GetUtcNow(), ctl->ActivePhaseEnd().value_or(DateTime()),
                                                         [] { return TextId::Universal_finish.GetText(); }));
    if (state == State_::collectingRewards && State() == UITaskState::running) HideAndClose([ctl = ctl] { ctl->OpenFinishedPopup(); });
}

HourCompetitionFinishedPopup& HourCompetitionFinishedPopup::Init(std::shared_ptr<HourCompetitionCtl> newCtl) {
    InitTheme(std::move(newCtl));
    timerTxt->SetText(TextId::Universal_finish.GetText());
    noInternetTxt->SetText(TextId::connection_error_text.GetText());
    CloseWith(*closeBtn);
    closeBtn->object->SetActive(false);
    blackVeil->onClick.Add(this, [this] {
        if (place == 0) HideAndClose();
    });
    claimContinueBtn->onClick.Add(this, [this] { OnMainBtnClick(); });
    // The server's reply may take minutes, so the popup can be closed while it has no table.
    InvokeRepeating(3, 3, [this] { closeBtn->object->SetActive(place == 0); });
    Start(Load());
    Initialized();
    return *this;
}
// Only a player who is first in this table gets the prize. If the table can't be loaded and the player closes the popup, the
// event isn't finished, so that the player can come back later.
Task<> HourCompetitionFinishedPopup::Load() {
    noInternetTxt->object->SetActive(false);
    claimContinueBtn->object->SetActive(false);
    place = co_await table->Load(ctl);
    const bool isMissing = place == 0;
    table->loadingIcon->SetActive(false);
    noInternetTxt->object->SetActive(isMissing);
    closeBtn->object->SetActive(isMissing);
    const TextId0& next = CanReceiveReward() ? TextId::universal_claimBtn : TextId::universal_continueBtn;
    claimContinueBtn->SetText((isMissing ? TextId::connection_error_retry_btn : next).GetText());
    claimContinueBtn->object->SetActive(true);
}
void HourCompetitionFinishedPopup::OnMainBtnClick() {
    if (place == 0) Start(Load());
    else HideAndClose([ctl = ctl, isFirst = CanReceiveReward()] { ctl->Finish(isFirst); });
}
bool HourCompetitionFinishedPopup::CanReceiveReward() const {
    const EventState* state = ctl->EventStateOrNull();
    return place == 1 && state && !state->finished;
}

HourCompetitionInfoScreen& HourCompetitionInfoScreen::Init(const HourCompetitionConfig& config) {
    titleText->SetText(config.titleTextId.GetText());
    firstText->SetText(config.infoScreenTextId1.GetText());
    secondText->SetText(TextId::HourCompetition_collectMoreThanOthers.GetText(config.infoScreenTargetTextId.GetText()));
    thirdText->SetText(TextId::Tutorial_Step_WinPrizes.GetText());
    unlimitedLifeText->SetText(TextId::HourCompetition_unlimitedLives.GetText());
    target->sprite = ResourcesHelper::LoadSprite(config.target);
    for (Btn* button : {selfBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

// ---- beside the popup of a level

HourCompetitionPanel& HourCompetitionPanel::Init(std::shared_ptr<HourCompetitionCtl> newCtl) {
    ctl = std::move(newCtl);
    const HourCompetitionConfig& config = HourCompetitionConfig::Of(ctl->eventMeta);
    titleTxt->SetText(config.titleTextId.GetText());
    header->sprite = ResourcesHelper::LoadSprite(std::string(config.look) + "-header");
    noInternetTxt->SetText(TextId::connection_error_title.GetText());
    descriptionTxt->SetText(TextId::Competition_join.GetText());
    youFinishedFirstTxt->SetText(TextId::Competition_winPlace.GetText(TextId::Competition_firstPlace.GetText()));
    noInternetTxt->object->SetActive(false);
    startBtn->onClick.Add(this, [this] { OnStartClicked(); });
    claimBtn->onClick.Add(this, [this] { popup->HideAndClose([ctl = ctl] { ctl->OpenFinishedPopup(); }); });
    InvokeRepeating(0, 0.5f, [this] { UpdateState(); });
    return *this;
}
void HourCompetitionPanel::UpdateState() {
    const State_ state = ctl->GetState();
    if (state == State_::finished) return object->Destroy();
    timerTxt->SetText(CompetitionUi::TimerText(ctl->app, ctl->eventMeta, [] { return std::string(); }));
    if (std::exchange(prevState, state) == state) return;
    startPane->SetActive(state == State_::notStarted);
    leaderboardPane->SetActive(state == State_::active);
    giftPane->SetActive(false);
    if (state == State_::active) Start(LoadTable());
    if (state == State_::collectingRewards) Start(CheckPrize());
}
Task<> HourCompetitionPanel::LoadTable() {
    const int place = co_await table->Load(ctl);
    noInternetTxt->object->SetActive(place == 0);
    if (place == 0) table->loadingIcon->SetActive(false);
}
Task<> HourCompetitionPanel::CheckPrize() {
    bool isThere = false;
    try {
        isThere = co_await ctl->CanCollectReward();
    } catch (const Error&) {}
    if (isThere) giftPane->SetActive(true);
    else object->Destroy();
}
void HourCompetitionPanel::OnStartClicked() {
    if (CompetitionUi::AskForNick(ctl->app, *popup)) return;
    startPane->SetActive(false);
    Start(Begin());
}
Task<> HourCompetitionPanel::Begin() {
    const bool begun = co_await ctl->StartCompetition(HourCompetitionStartContext::panel);
    while (popup->State() == UITaskState::shaded) co_await NextFrame(); // waits while a booster's popup covers this one
    if (popup->State() != UITaskState::running) co_return;
    if (begun) popup->GoIn(ctl->CreateStartRewardScreen());
    else popup->HideAndClose([ctl = ctl] { ctl->ShowNoInternet(); });
}
