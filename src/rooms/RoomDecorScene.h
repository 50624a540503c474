#pragma once
#include "engine/draw/Camera.h"
#include "rooms/RoomDecorAdm.h"
#include "rooms/RoomDecorUi.h"

// One room that is decorated. It stands in the room's own scene and turns what the player does there into commands: steps are
// paid with coupons and stored at once, comics and rewards follow in the room's queue, and the screen makes room for them.
class RoomDecorScene : public Component {
public:
    Ref<Camera> camera;
    int roomDecorId = 0;
    Ref<DecorStepList> decorStepList;
    Optional<DecorStep> tutorialStep;                   // where choosing is explained
    std::string finalRewards;                           // as RewardList reads them
    FIELDS(camera, roomDecorId, decorStepList, tutorialStep, finalRewards)

    static inline Ref<Camera> sceneCamera;              // of the room that is open
    static Vec2 WorldToCanvasPoint(Vec2 position);      // where a point of the room is seen on the screen

    // Once, when the scene is there. Throws before anything is stored if a part of the room is missing.
    void Init(App& newApp);
    void ApplyDecorStepVariant(DecorStep& decorStep, int variant);
    void ShowIntro();
    std::vector<Reward> GiveFinalReward();              // stored at once; the box only shows it
    void ShowFinalReward(const std::vector<Reward>& rewards);
    void RestoreState();                                // every step as the player has it
    RoomDecorUi& Ui() { return *roomDecorUi; }
    int StepCount() const { return static_cast<int>(decorStepList->AllSteps().size()); }
    const PlayerRoomDecor& GetPlayerRoomDecor() const;

    void OnCreated() override;
    void OnDestroyed() override;
    void OnGui() override { adm.Draw(); }

    UITaskManager taskManager{*this};

private:
    void CheckContent() const;
    bool StartRoomCommand();                            // true: the player is here for the first time
    void SetAvailableStates();
    void ShowUi(bool show);
    void OnDecorStepAction(DecorStep& decorStep);
    void OnDecorVariantClicked(DecorStep& decorStep);
    void OnDecorVariantSelected(int variant);
    void OnDecorOk();
    void OnDecorCancel();
    void Preview(DecorStep& decorStep, int variant);
    void ShowDecorCouponsPopup(bool needCoupons);
    Task<> TellOffers(std::function<void()> finished);
    UITaskRef CouponsPopup(bool needCoupons) const;
    UITaskRef ComixQueueTasks(const std::function<TextId0(int)>& textIdByStep, const DecorVariant* spokenOf) const;

    App* app = nullptr;
    Ref<RoomDecorUi> roomDecorUi;
    Ref<RoomDecorUiTutorial> roomDecorUiTutorial;       // while it is explained
    RoomDecorAdm adm{*this};
};
