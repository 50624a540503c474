#pragma once
#include "engine/draw/Camera.h"
#include "rooms/RoomDecorAdm.h"
#include "rooms/RoomDecorUi.h"

// Runs the room that is being decorated, in that room's own scene. It turns the player's actions into commands. Steps are paid
// with coupons and stored immediately. Comics and rewards follow in the room's queue, and the UI slides away while they are
// shown.
class RoomDecorScene : public Component {
public:
    Ref<Camera> camera;
    int roomDecorId = 0;
    Ref<DecorStepList> decorStepList;
    Optional<DecorStep> tutorialStep; // the step at which the tutorial explains how to choose a variant
    std::string finalRewards;         // a text in the format of RewardList
    FIELDS(camera, roomDecorId, decorStepList, tutorialStep, finalRewards)

    static inline Ref<Camera> sceneCamera;         // the open room's camera
    static Vec2 WorldToCanvasPoint(Vec2 position); // the screen position of a point in the room

    // Called once, when the scene has loaded. Throws if a part of the room is missing, before anything is stored.
    void Init(App& newApp);
    void ApplyDecorStepVariant(DecorStep& decorStep, int variant);
    void ShowIntro();
    std::vector<Reward> GiveFinalReward(); // stored immediately; the reward box only shows it
    void ShowFinalReward(const std::vector<Reward>& rewards);
    void RestoreState(); // sets every step to the player's saved choice
    RoomDecorUi& Ui() { return *roomDecorUi; }
    int StepCount() const { return static_cast<int>(decorStepList->AllSteps().size()); }
    const PlayerRoomDecor& GetPlayerRoomDecor() const;

    void OnCreated() override;
    void OnDestroyed() override;
    void OnGui() override { adm.Draw(); }

    UITaskManager taskManager{*this};

private:
    void CheckContent() const;
    bool StartRoomCommand(); // true: the player is here for the first time
    void SetAvailableStates();
    void EndTutorial();
    void ShowUi(bool show);
    void OnDecorStepAction(DecorStep& decorStep);
    void OnDecorVariantClicked(DecorStep& decorStep);
    void OnDecorVariantSelected(int variant);
    void OnDecorOk();
    void OnDecorCancel();
    void BeginChoice(DecorStep& decorStep, bool isTutorial);
    void Preview(DecorStep& decorStep, int variant);
    void ShowDecorCouponsPopup(bool needCoupons);
    Task<> RequestOffer(std::function<void()> finished);
    UITaskRef CouponsPopup(bool needCoupons) const;
    UITaskRef ComixQueueTasks(const std::function<TextId0(int)>& textIdByStep, const DecorVariant* spokenOf) const;

    App* app = nullptr;
    Ref<RoomDecorUi> roomDecorUi;
    Ref<RoomDecorUiTutorial> roomDecorUiTutorial; // exists while the tutorial explains how to choose a variant
    RoomDecorAdm adm{*this};
};
