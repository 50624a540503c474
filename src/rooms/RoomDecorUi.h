#pragma once
#include "player/rewards/RewardLists.h"
#include "rooms/DecorSteps.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SmallViews.h"

// Main: the player looks at the room. Decoration: the player chooses a variant of a decoration. DecorationTutorial: the player
// does so for the first time, with explanations.
enum class RoomDecorUiState { Main, Decoration, DecorationTutorial };

// The UI over a room: coupons, progress, time, the buttons that leave the room, and the icons to choose a decoration's variant.
class RoomDecorUi : public Component {
public:
    static constexpr UseTemplate useTemplate{"RoomDecorUi"};
    Ref<MoveOffScreenGroup> allUiOffScreen;                               // slides away while the room's popups are shown
    Ref<MoveOffScreenGroup> mainBottomUiOffScreen, decorationUiOffScreen; // one of the two is shown
    Ref<DecorCouponPane> decorCouponPane;
    Ref<DecorProgressBar> decorProgressBar;
    Ref<TimerPane> timerPane;
    Ref<Btn> backBtn, playBtn, decorOkBtn, decorCancelBtn;
    Ref<BtnTextRich> shareBtn;
    Ref<RectTransform> decorVariants; // parent of the variants' buttons
    FIELDS(allUiOffScreen, mainBottomUiOffScreen, decorationUiOffScreen, decorCouponPane, decorProgressBar, timerPane, backBtn, playBtn,
           decorOkBtn, decorCancelBtn, shareBtn, decorVariants)
    Listeners<> onDecorOk, onDecorCancel, onCouponPaneClicked, onRoomTimeout;
    Listeners<int> onVariantSelected; // number of the variant, from 1

    void Init(App& newApp, int newRoomDecorId, int newStepCount, RewardList newFinalRewards);
    void ToDecorationState(DecorStep& decorStep, bool tutorial);
    void ToMainState();
    void UpdateStateVisibility(bool anim);
    void UpdateDecorProgressBar(bool animate);
    void ShowUi(bool show, bool anim) { allUiOffScreen->Show(show, anim); }
    void MarkChosen(int variant);
    RoomDecorUiState State() const { return state; }
    DecorStep* SelectedDecorStep() const { return selectedDecorStep.get(); } // null: nothing is being chosen
    void OnCreated() override { object->SetActive(false); }

private:
    const PlayerRoomDecor& Room() const;
    void CreateDecorVariant(int variantNum, const SpriteRef& iconSprite, bool isSurface);
    Task<> ShowVariants(std::vector<SpriteRef> pictures);
    void ShowFinalRewards();
    void Share();

    App* app = nullptr;
    int roomDecorId = 0, stepCount = 0;
    std::optional<RewardList> finalRewards;
    RoomDecorUiState state = RoomDecorUiState::Main;
    Ref<DecorStep> selectedDecorStep;
    std::vector<Ref<DecorVariantIcon>> icons;
};

struct RoomDecorUiTutorialStep : Component {
    Ref<ComixPane> comixPane;
    FIELDS(comixPane)
};

// Explains how to decorate the room: first try a variant, then confirm it.
class RoomDecorUiTutorial : public Component {
public:
    static constexpr UseTemplate useTemplate{"RoomDecorUiTutorial"};
    std::vector<Ref<RoomDecorUiTutorialStep>> steps;
    FIELDS(("step", steps))
    void ShowStep(int stepNum); // steps count from 1
    int CurrentStepNum() const { return currentStepNum; }

private:
    int currentStepNum = 0;
};
