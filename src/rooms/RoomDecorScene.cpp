#include "rooms/RoomDecorScene.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "commands/families/TownCommands.h"
#include "engine/Clock.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"
#include "rooms/RoomCamera.h"
#include "rooms/RoomPopups.h"
#include "town/story/TutorialComix.h"
#include "ui/App.h"
#include "ui/nls/NLS.h"
#include "ui/nls/TextIdFn.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/services/Offers.h"
#include "ui/services/Reports.h"
#include "ui/tasks/SimpleUITask.h"

static constexpr std::string_view remark = "Decor/Remark", remarkAside = "Decor/RemarkAside";

Vec2 RoomDecorScene::WorldToCanvasPoint(Vec2 position) { return sceneCamera->WorldToScreen(Vec3(position)); }

void RoomDecorScene::OnCreated() {
    if (!camera) throw NullReferenceError(object->Path() + ": camera is null");
    sceneCamera = camera;
}
void RoomDecorScene::OnDestroyed() {
    sceneCamera = nullptr;
    Atlas::Unload(fmt::format("room-{}", roomDecorId));
}
const PlayerRoomDecor& RoomDecorScene::GetPlayerRoomDecor() const { return app->player().roomDecors.GetByIdOrFail(roomDecorId); }

// ---- entering the room

void RoomDecorScene::Init(App& newApp) {
    app = &newApp;
    CheckContent();
    roomDecorUi = Templates::Create<RoomDecorUi>();
    const bool isFirstVisit = StartRoomCommand();
    taskManager.onStartQueue.Add(this, [this](auto&) { ShowUi(false); });
    taskManager.onEndQueue.Add(this, [this](auto&) {
        if (roomDecorUi) ShowUi(true); // the UI no longer exists if the game is being closed
    });
    roomDecorUi->Init(*app, roomDecorId, StepCount(), RewardList(finalRewards));
    roomDecorUi->onDecorCancel.Add(this, [this] { OnDecorCancel(); });
    roomDecorUi->onDecorOk.Add(this, [this] { OnDecorOk(); });
    roomDecorUi->onVariantSelected.Add(this, [this](int variant) { OnDecorVariantSelected(variant); });
    roomDecorUi->onCouponPaneClicked.Add(this, [this] {
        if (!taskManager.IsBusy()) ShowDecorCouponsPopup(false); // the pane still takes taps while it slides away for a popup
    });
    decorStepList->Init([this]() -> const PlayerRoomDecor& { return GetPlayerRoomDecor(); }, *app);
    decorStepList->onStepAction.Add(this, [this](DecorStep& step) { OnDecorStepAction(step); });
    decorStepList->onDecorVariantClicked.Add(this, [this](DecorStep& step) { OnDecorVariantClicked(step); });
    RestoreState();
    if (isFirstVisit) ShowIntro();
    roomDecorUi->ShowUi(!taskManager.IsBusy(), false);
    adm.Init(*app);
}

// Throws if a part of the room is missing. This is checked before the player enters, because a room is only open for a week, and
// the player spends coupons in it.
void RoomDecorScene::CheckContent() const {
    for (const DecorStep* step : decorStepList->AllSteps()) step->Validate();
    for (const SpriteRenderer* picture : object->GetAllInChildren<SpriteRenderer>(true))
        if (!picture->sprite) throw InvalidOperationError(picture->object->Path() + " has no picture");
    static_cast<void>(RewardList(finalRewards).Get());
    for (std::string_view path :
         {ActionPopup::useTemplate.path, DecorVariantIcon::useTemplate.path, RoomDecorUiTutorial::useTemplate.path, remark, remarkAside})
        Templates::Load(path);
}

bool RoomDecorScene::StartRoomCommand() {
    if (app->player().roomDecors.HasRoom(roomDecorId)) return false;
    app->commands->ExecuteOrFail(ActivateRoomDecorCommand{roomDecorId, ServerTime::GetUtcNow()});
    app->Get<StatsModule>().OnDecorRoomActivation(roomDecorId);
    return true;
}

void RoomDecorScene::RestoreState() {
    for (DecorStep* step : decorStepList->AllSteps()) step->SetVariant(GetPlayerRoomDecor().GetStepVariant(step->StepIdx()), false);
    SetAvailableStates();
}
void RoomDecorScene::SetAvailableStates() {
    decorStepList->SetDecorStates();
    std::vector<Vec2> circles;
    for (int number : decorStepList->GetAvailableStepIndices()) {
        const DecorStep& step = *decorStepList->AllSteps().at(static_cast<size_t>(number));
        circles.push_back(step.actionPos->Position());
    }
    if (auto* moves = camera->object->Get<RoomCamera>()) moves->ShowOneOf(circles);
    EndTutorial();
}
void RoomDecorScene::EndTutorial() {
    if (!roomDecorUiTutorial) return;
    roomDecorUiTutorial->object->SetActive(false); // destroyed only after this frame is drawn, in which the next speaker may appear already
    roomDecorUiTutorial->object->Destroy();
    roomDecorUiTutorial = nullptr;
}
void RoomDecorScene::ShowUi(bool show) {
    roomDecorUi->ShowUi(show, true);
    if (!show) return decorStepList->SetNoneDecorStates();
    if (roomDecorUi->State() == RoomDecorUiState::Main) SetAvailableStates(); // not while the player chooses a variant
}

// ---- decorating

void RoomDecorScene::OnDecorStepAction(DecorStep& decorStep) {
    const bool isNew = GetPlayerRoomDecor().GetStepVariant(decorStep.StepIdx()) == 0;
    if (isNew) {
        if (app->player().items.GetAmount(ItemId::decorCoupon) < decorStep.cost) return ShowDecorCouponsPopup(true);
        decorStep.PlayDestructionAnim();
    }
    if (decorStep.IsSimpleStep()) return ApplyDecorStepVariant(decorStep, 1);
    const bool isTutorial = isNew && tutorialStep == &decorStep;
    if (isTutorial) {
        roomDecorUiTutorial = Templates::Create<RoomDecorUiTutorial>();
        roomDecorUiTutorial->ShowStep(1);
    }
    BeginChoice(decorStep, isTutorial);
    if (decorStep.Variant() == 0) Preview(decorStep, 1);
}
void RoomDecorScene::OnDecorVariantClicked(DecorStep& decorStep) {
    if (roomDecorUi->State() != RoomDecorUiState::Main || !decorStep.HasMultipleVariants() || taskManager.IsBusy()) return;
    decorStepList->SetNoneDecorStates();
    decorStep.LoadPictures();
    BeginChoice(decorStep, false);
    roomDecorUi->MarkChosen(decorStep.Variant());
}
void RoomDecorScene::BeginChoice(DecorStep& decorStep, bool isTutorial) {
    roomDecorUi->ToDecorationState(decorStep, isTutorial);
    // The GPU has the variants of only one finished step.
    for (const DecorStep* other : decorStepList->AllSteps())
        if (other != &decorStep) other->UnloadHidden();
}
void RoomDecorScene::Preview(DecorStep& decorStep, int variant) {
    decorStep.SetVariant(variant, true);
    roomDecorUi->MarkChosen(variant);
}

// Taps on the icons are ignored while these slide away, because no step is selected any more.
void RoomDecorScene::OnDecorVariantSelected(int variant) {
    DecorStep* selected = roomDecorUi->SelectedDecorStep();
    if (!selected) return;
    Preview(*selected, variant);
    if (roomDecorUiTutorial && roomDecorUiTutorial->CurrentStepNum() == 1) roomDecorUiTutorial->ShowStep(2);
}
void RoomDecorScene::OnDecorOk() {
    DecorStep* selected = roomDecorUi->SelectedDecorStep();
    if (!selected) return;
    EndTutorial();
    roomDecorUi->ToMainState();
    ApplyDecorStepVariant(*selected, selected->Variant());
}
void RoomDecorScene::OnDecorCancel() {
    if (!roomDecorUi->SelectedDecorStep()) return;
    roomDecorUi->ToMainState();
    RestoreState();
}

void RoomDecorScene::ApplyDecorStepVariant(DecorStep& decorStep, int variant) {
    const bool isFirst = GetPlayerRoomDecor().GetStepVariant(decorStep.StepIdx()) == 0;
    const int cost = isFirst ? decorStep.cost : 0;
    std::vector<Reward> rewards;
    // The last step, the end of the room and the reward for it are stored in one save.
    app->changes->InOneSave([&] {
        app->commands->ExecuteOrFail(ApplyRoomDecorVariantCommand{roomDecorId, decorStep.StepIdx(), variant, cost});
        if (!isFirst) return;
        const int left = app->player().items.GetAmount(ItemId::decorCoupon);
        app->Get<StatsModule>().OnDecorItem(roomDecorId, decorStep.Name(), variant, cost, left);
        if (!decorStepList->GetAvailableStepIndices().empty() || GetPlayerRoomDecor().state != RoomDecorState::active) return;
        app->commands->ExecuteOrFail(FinishRoomDecorCommand(roomDecorId, RoomDecorState::endedComplete));
        rewards = GiveFinalReward();
    });
    roomDecorUi->UpdateDecorProgressBar(true);
    decorStep.SetVariant(variant, !decorStep.IsSimpleStep());
    decorStep.PlayFinishAnimator();
    if (!isFirst) return SetAvailableStates();
    auto comix = ComixQueueTasks([&](int number) { return TextIdFn::RoomDecorRoomStepAfter(roomDecorId, decorStep.Name(), number); },
                                 decorStep.IsSimpleStep() ? nullptr : decorStep.decorVariants.at(static_cast<size_t>(variant) - 1).get());
    if (comix) taskManager.Enqueue(comix);
    else SetAvailableStates();
    if (!rewards.empty()) ShowFinalReward(rewards);
}

std::vector<Reward> RoomDecorScene::GiveFinalReward() {
    const std::vector<Reward> rewards = RewardList(finalRewards).Get().Resolve();
    app->commands->ExecuteOrFail(TransferRewardsCommand(rewards, StatRewardType::RoomDecorFinish, roomDecorId));
    return rewards;
}
void RoomDecorScene::ShowFinalReward(const std::vector<Reward>& rewards) {
    auto& box = Templates::Create<BlueBoxRewardsScreen>()
                    .Init(*app, rewards, std::nullopt, std::nullopt, "blue_box")
                    .For(TextIdFn::RoomDecorRoomTitle(roomDecorId));
    box.onFinish.Add(this, [this] { roomDecorUi->UpdateStateVisibility(false); });
    taskManager.Enqueue(box);
}

// ---- popups and comics

static const std::string noCoupons = "roomDecorNoCoupons"; // marks personal offers for players who lack coupons

void RoomDecorScene::ShowDecorCouponsPopup(bool needCoupons) {
    if (!needCoupons) {
        taskManager.Enqueue(CouponsPopup(false));
        return;
    }
    // The request for an offer runs in the queue, so that nothing in the room takes a tap meanwhile.
    const UITaskRef asked = SimpleUITask::New([this](SimpleUITask::Finished finished) { Start(RequestOffer(std::move(finished))); });
    UITaskTools::AndThenNullableFn(asked, [this] { return CouponsPopup(true); });
    taskManager.Enqueue(asked);
}
// Requests a personal offer. The service has one second to reply.
Task<> RoomDecorScene::RequestOffer(std::function<void()> finished) {
    const Pending<> told = app->Get<DuvadeModule>().TrackGameplayMarkerAsync(noCoupons);
    const double latest = Clock::Time() + 1;
    if (!told.IsDone()) co_await Until([told, latest] { return told.IsDone() || Clock::Time() >= latest; });
    finished();
}
// Returns a popup about getting more coupons, the first available of these: a personal offer (only if coupons are missing), the event in
// which coupons count twice, an explanation of how to get them.
UITaskRef RoomDecorScene::CouponsPopup(bool needCoupons) const {
    if (needCoupons)
        if (CommonPopup* offer = app->Get<DuvadeModule>().CreateOfferPopup(noCoupons)) return offer;
    if (UITaskRef happyTimes = app->Get<LiveEventsInfo>().HappyTimes(*app)) return happyTimes;
    return Templates::Create<DecorCouponsPopup>().Init(needCoupons);
}

static TutorialComix& Speaker(std::string_view path, const TextId0& text) {
    return Templates::Create<TutorialComix>(path).Init(text, TutorialComix::AnimateText, true, ComixVeil::Transparent, std::nullopt);
}

// Places the speaker so that the new thing stays visible: at the bottom of the screen, or on the side away from the thing.
static TutorialComix& SpeakerBeside(const DecorVariant& thing, const TextId0& text) {
    const Rect place = thing.ScreenRect();
    TutorialComix& wide = Speaker(remark, text);
    if (wide.Covers(place) > 0) {
        TutorialComix& narrow = Speaker(remarkAside, text);
        if (place.Center().x < Screen::Size().x / 2) narrow.StandAtRight();
        const bool isAside = narrow.Covers(place) == 0;
        (isAside ? wide : narrow).CloseRaw();
        if (isAside) return narrow;
    }
    wide.AvoidCovering(thing);
    return wide;
}

UITaskRef RoomDecorScene::ComixQueueTasks(const std::function<TextId0(int)>& textIdByStep, const DecorVariant* spokenOf) const {
    UITaskRef first;
    for (int number = 1; NLS::HasText(textIdByStep(number).Key()); ++number) {
        const TextId0 text = textIdByStep(number);
        auto& comix = spokenOf ? SpeakerBeside(*spokenOf, text) : Speaker(TutorialComix::useTemplate.path, text);
        if (first) UITaskTools::AndThen(first, UITaskRef(comix));
        else first = comix;
    }
    return first;
}
void RoomDecorScene::ShowIntro() {
    taskManager.EnqueueNullable(
        ComixQueueTasks([this](int number) { return TextIdFn::RoomDecorRoomIntroComix(roomDecorId, number); }, nullptr));
    RoomIntroPopup::ShowIntroPopup(*this, roomDecorId, [this](RoomIntroPopup& popup) { taskManager.Enqueue(popup); });
}
