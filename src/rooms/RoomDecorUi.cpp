#include "rooms/RoomDecorUi.h"
#include "engine/Clock.h"
#include "rooms/RoomDecorScene.h"
#include "ui/App.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/services/Flow.h"
#include "ui/services/People.h"
#include "ui/tooltips/FlexibleTooltip.h"

const PlayerRoomDecor& RoomDecorUi::Room() const { return app->player().roomDecors.GetByIdOrFail(roomDecorId); }

void RoomDecorUi::Init(App& newApp, int newRoomDecorId, int newStepCount, RewardList newFinalRewards) {
    app = &newApp;
    roomDecorId = newRoomDecorId;
    stepCount = newStepCount;
    finalRewards = std::move(newFinalRewards);
    static_cast<void>(Room()); // throws if the player has never entered this room
    object->SetActive(true);
    decorCouponPane->Init(*app);
    decorCouponPane->onClick.Add(this, [this] {
        if (state == RoomDecorUiState::Main) onCouponPaneClicked();
    });
    decorProgressBar->onGiftBox.Add(this, [this] { ShowFinalRewards(); });
    UpdateDecorProgressBar(false);
    timerPane->onEnd.Add(this, [this] { onRoomTimeout(); });
    timerPane->InitForRoomDecor(*app, roomDecorId);
    LocalizedText::Of(*shareBtn->buttonText).Initialize(TextId::universal_share);
    shareBtn->onClick.Add(this, [this] { Share(); });
    backBtn->onClick.Add(this, [this] { app->flow->LeaveRoom({}); });
    playBtn->onClick.Add(this, [this] { app->flow->LeaveRoom({.playBtnAction = true}); });
    decorOkBtn->onClick.Add(this, [this] { onDecorOk(); });
    decorCancelBtn->onClick.Add(this, [this] { onDecorCancel(); });
    UpdateStateVisibility(false);
}

void RoomDecorUi::UpdateStateVisibility(bool anim) {
    mainBottomUiOffScreen->Show(state == RoomDecorUiState::Main, anim);
    if (state == RoomDecorUiState::Main) decorationUiOffScreen->Show(false, anim);
    const bool isComplete = Room().state == RoomDecorState::endedComplete;
    for (Component* pane : std::initializer_list<Component*>{decorCouponPane.get(), decorProgressBar.get(), timerPane.get()})
        pane->object->SetActive(!isComplete);
    playBtn->object->SetActive(Room().state == RoomDecorState::active);
    shareBtn->object->SetActive(isComplete && app->Get<IgSocialModule>().IsShareAvailable());
}
void RoomDecorUi::UpdateDecorProgressBar(bool animate) {
    decorProgressBar->UpdateProgress(Room().CompletedStepCount(), 0, stepCount, animate);
}

// ---- choosing

void RoomDecorUi::ToDecorationState(DecorStep& decorStep, bool tutorial) {
    state = tutorial ? RoomDecorUiState::DecorationTutorial : RoomDecorUiState::Decoration;
    selectedDecorStep = decorStep;
    UpdateStateVisibility(true);
    // The tutorial has no cancel button, so the chooser moves to that button's place.
    decorCancelBtn->object->SetActive(!tutorial);
    decorVariants->SetAnchoredPosition({tutorial ? -126.0f : -18.0f, decorVariants->AnchoredPosition().y});
    TransformExtensions::RemoveChildren(*decorVariants);
    icons.clear();
    for (size_t i = 0; i < decorStep.decorIcons.size(); ++i)
        CreateDecorVariant(static_cast<int>(i) + 1, decorStep.decorIcons[i], decorStep.decorVariants[i]->isSurface);
    Start(ShowVariants(decorStep.decorIcons));
}
// The buttons slide in as soon as their pictures are loaded. In a browser, that can take some frames for furniture that was chosen earlier.
Task<> RoomDecorUi::ShowVariants(std::vector<SpriteRef> pictures) {
    const double latest = Clock::RealTime() + 0.5;
    for (const SpriteRef& picture : pictures)
        while (!picture->IsLoaded() && Clock::RealTime() < latest) co_await NextFrame();
    decorationUiOffScreen->Show(state != RoomDecorUiState::Main, true);
}
void RoomDecorUi::CreateDecorVariant(int variantNum, const SpriteRef& iconSprite, bool isSurface) {
    auto& icon = Templates::Create<DecorVariantIcon>(Templates::Under(*decorVariants));
    icon.Init(iconSprite, isSurface);
    icon.onClicked.Add(this, [this, variantNum] { onVariantSelected(variantNum); });
    icons.push_back(icon);
}
void RoomDecorUi::MarkChosen(int variant) {
    for (int i = 0; i < static_cast<int>(icons.size()); ++i) icons[i]->chosen->SetActive(i + 1 == variant);
}
void RoomDecorUi::ToMainState() {
    state = RoomDecorUiState::Main;
    selectedDecorStep = nullptr;
    UpdateStateVisibility(true);
}

// ---- final reward and sharing

void RoomDecorUi::ShowFinalRewards() {
    using Box = SimpleFlexibleRewardsTooltip;
    const RectTransform& source = *decorProgressBar->giftBoxTooltipAnchor;
    auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(source, {TooltipArrowDirection::TopRight});
    if (!tooltip) return;
    const std::vector<Reward> rewards = finalRewards->Get().Resolve();
    tooltip->Init(*app, rewards, "", 150).SetLayout(Box::Constraint::FixedColumnCount, static_cast<int>(rewards.size())).ShowTooltip();
}
void RoomDecorUi::Share() {
    Transform& eye = *RoomDecorScene::sceneCamera->transform;
    eye.SetPosition({0, eye.Position().y, eye.WorldZ()}); // the middle of the room, even if a narrow window shows another part
    const std::string picture = ImageUtils::TakeScreenshot(*RoomDecorScene::sceneCamera, 960, 540, Layers::Mask("Room"));
    app->Get<IgSocialModule>().Share(TextId::ig_shareRoomText.GetText(TextIdFn::RoomDecorRoomTitle(roomDecorId).GetText()),
                                     ImageUtils::JpgToBase64(picture));
}

// ---- tutorial of the first choice

void RoomDecorUiTutorial::ShowStep(int stepNum) {
    currentStepNum = stepNum;
    for (int i = 0; i < static_cast<int>(steps.size()); ++i) steps[i]->object->SetActive(i + 1 == stepNum);
    ComixPane& pane = *steps.at(stepNum - 1)->comixPane;
    pane.Init(TextIdFn::RoomDecorTutorialStep(stepNum));
    pane.AnimateText({});
}
