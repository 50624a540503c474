#include "level/Match3Screens.h"
#include "engine/Clock.h"
#include "engine/ui/Pointer.h"
#include "level/LevelPopup.h"
#include "level/WinScreen.h"
#include "level/view/Match3Utils.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/services/Flow.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Offers.h"
#include "ui/services/People.h"
#include "ui/services/Shop.h"

void Match3Screens::Open(GameCore& newCore) {
    core = &newCore;
    ++opened;
    isTest = newCore.Started().reason == Match3GameReason::LevelEditor;
    background = World::FindFirst<Match3Background>();
    board = World::FindFirst<BoardView>();
    if (!board) throw InvalidOperationError("The scene has no board");
    board->Open(*core);
    mainUi = UiManager::CreateUi<Match3MainUI>(app);
    mainUi->Initialize(*core);
    board->onFlight = [ui = mainUi](const Visual& visual) {
        if (ui) ui->Fly(visual);
    };
    strip = UiManager::CreateUi<Match3_StripUI>(app);
    strip->Initialize(*core, *mainUi);
    strip->Hide();
}
std::function<void()> Match3Screens::WhileOpen(std::function<void()> callback) const {
    return [this, level = opened, callback = std::move(callback)] {
        if (core && level == opened) callback();
    };
}
// Must not use the level (*core). If the level's constructor has failed after opening the screens, the level no longer exists.
void Match3Screens::Freeze() {
    if (!core) return;
    CloseExitQuestion();
    if (board) board->Close();
    if (trickHint) trickHint->CloseUI();
    const float stays = isTest ? 0 : Constants::LoadWithCurtainFadeInDuration;
    for (UiBase* screen : {static_cast<UiBase*>(strip.get()), static_cast<UiBase*>(mainUi.get())}) {
        if (!screen) continue;
        screen->SetInteractable(false); // no more taps: even a closed screen exists until the frame's end
        if (stays == 0) {
            screen->CloseUI();
            continue;
        }
        screen->Invoke(stays, [screen] { screen->CloseUI(); });
    }
    if (mainUi) mainUi->core = nullptr;
    core = nullptr;
}

void Match3Screens::ShowStrip() {
    if (isTest) return core->OnCloseStartTaskUI();
    strip->TweenShow([this] {
        if (core) core->OnCloseStartTaskUI();
    });
}
void Match3Screens::StartTutorial(int) {
    if (startTutorial) startTutorial(*core);
}

// ---- questions and offers

static bool IsOn(const GameCore& core) { return core.GameStatistics.gameResultState == Match3GameResult::GameOn; }

void Match3Screens::OfferMoves(DefeatReason) {
    if (!IsOn(*core)) return;
    const bool isOpen = TryToOpen([this] {
        auto& offers = app.Get<DuvadeModule>();
        auto& popup = PreDefeatPopup::Create(app, *core);
        popup.onAfterBuy.Add(mainUi.get(),
                             [ui = mainUi.get(), &offers] { ui->taskManager.EnqueueNullable(offers.CreateOfferPopup("preDefeat")); });
        popup.onCloseClicked.Add([&offers] { offers.SendIgnoreResponseIfWasOffer("preDefeat"); });
        mainUi->taskManager.Enqueue(popup);
    });
    if (!isOpen) SendEvent(PredefeatCanceledEvent());
}
void Match3Screens::OfferTrick(TrickId id) {
    const TrickMeta* trick = app.model->tricks.GetMetaById(id);
    TryToOpen([&] {
        if (CommonPopup* sale = app.Get<Shop>().CreateBuyBoosters(app, trick->itemId, trick->shopOfferId, trick->descriptionTextId))
            mainUi->taskManager.Enqueue(*sale);
    });
}
void Match3Screens::OfferRetry(int buildingId) {
    const bool isOpen = TryToOpen([&] {
        auto& popup = Templates::Create<RetryMatch3Popup>().Init(app, buildingId, core->Started().level);
        if (core->IsNoMovesDefeat()) popup.SayThatNoMoveWasLeft();
        mainUi->taskManager.Enqueue(popup);
    });
    if (!isOpen) SendEvent(RetryCanceledEvent());
}
void Match3Screens::OfferLevelOfTheDayRetry() {
    UITaskRef retry;
    TryToOpen([&] { retry = app.Get<LiveEventsInfo>().LevelOfTheDayRetry(app, core->GameStatistics.EventId()); });
    if (retry) mainUi->taskManager.Enqueue(retry);
    else app.flow->GoToTown(core->Statistics); // the event has ended in the meantime
}
void Match3Screens::AskToExit(std::function<void()> onContinue) {
    if (!IsOn(*core) || exitQuestion) return;
    exitQuestion = UiManager::CreateUi<ExitLevel>(app);
    exitQuestion->Initialize(*core, std::move(onContinue));
}
void Match3Screens::CloseExitQuestion() {
    if (!exitQuestion) return;
    exitQuestion->CloseUI();
    exitQuestion = nullptr;
    mainUi->settingsPanel->Close(); // the question may have been opened from there
}

// ---- the end

void Match3Screens::ShowLevelsComplete(std::function<void()> onClose) {
    auto goOn = WhileOpen([ui = mainUi, onClose = std::move(onClose)] {
        if (ui) ui->SetEndLevelMode();
        onClose();
    });
    if (!TryToOpen([&] { UiManager::CreateUi<Match3_LevelsCompleteUI>(app).Initialize(core->LevelStructure.HardnessType, goOn); })) goOn();
}

void Match3Screens::ShowWin() {
    std::vector<Reward> rewards = wonRewards();
    std::ranges::stable_partition(rewards, [](auto& reward) { return reward.itemId == ItemId::decorCoupon; });
    SendEvent(WinScreenOpenEvent());
    app.Get<IgSocialModule>().MaybeCreateShortcutOrSubscribeBot();
    mainUi->CloseUI();
    auto hideBoard = [board = board] {
        if (board) board->object->SetActive(false);
    };
    const WinScreen::Callbacks callbacks{.onMatch3Hidden = hideBoard,
                                         .onContinueClicked = [this] { core->EndLevelManager.OnContinueClicked(); },
                                         .onClose = [this] { app.flow->OnWinScreenClosed(); }};
    if (TryToOpen([&] { Templates::Create<WinScreen>().Init(app, core->GameStatistics, rewards, callbacks).StartTask(); })) return;
    callbacks.onContinueClicked();
    callbacks.onClose();
}

// ---- tricks

void Match3Screens::ShowTrickHint(TrickId id) {
    trickHint = UiManager::CreateUi<Match3TrickUsageHintUI>(app);
    trickHint->ShowTrickHint(id, *mainUi);
    mainUi->SelectTrick(id);
    ::Pointer::SkipWaiting(); // an earlier tap on a cell must not choose the target
}
void Match3Screens::HideTrickHint() {
    mainUi->Shade(false);
    mainUi->SelectTrick(std::nullopt);
    if (board) board->HideHandArrows();
    if (trickHint) trickHint->HideHint();
    trickHint = nullptr;
}
void Match3Screens::ShadeBackground() {
    if (background) background->Shade();
}
void Match3Screens::UnShadeBackground(std::function<void()> onEnd) {
    if (background) background->UnShade(WhileOpen(std::move(onEnd)));
    else onEnd();
}

// ---- input

BoardPointer Match3Screens::Pointer() const {
    BoardPointer pointer{::Pointer::WentDown(), ::Pointer::WentUp()};
    const bool hovers = !pointer.wentDown && !pointer.wentUp && !::Pointer::IsDown();
    if (hovers && !DeveloperKey()) return pointer; // only presses and developer keys need the rest, which takes time
    pointer.isOverUi = ::Pointer::IsOverUi();
    pointer.cell = Match3Utils::GetGridPosByMousePos(::Pointer::SteadyPosition());
    pointer.offBoard = Match3Utils::GetGridPosByMousePosOutsideGrid();
    pointer.position = ::Pointer::Position();
    return pointer;
}
bool Match3Screens::IsUnderUi(Point cell) const { return !::Pointer::HitsAt(Match3Utils::GridToScreen(cell)).empty(); }
char Match3Screens::DeveloperKey() const {
    for (const char* key : {"1", "2", "3", "4", "5", "6", "7", "z", "+"})
        if (::Pointer::WasKeyPressed(key)) return key[0];
    static constexpr std::pair<const char*, char> others[] = {{"Keypad 1", 'h'}, {"Keypad 2", 'v'}, {"Keypad 3", 'b'}, {"Keypad 4", 'p'},
                                                              {"Keypad 5", 'l'}, {"Keypad +", '+'}, {"Space", ' '}};
    for (auto [key, sign] : others)
        if (::Pointer::WasKeyPressed(key)) return sign;
    return 0;
}
float Match3Screens::TimeScale() const { return Clock::TimeScale(); }
void Match3Screens::SetTimeScale(float scale) { Clock::SetTimeScale(scale); }
