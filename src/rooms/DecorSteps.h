#pragma once
#include "player/state/RoomDecors.h"
#include "rooms/ActionPopup.h"
#include "rooms/DecorVariant.h"

// The work in a room, in the order in which it is done: single steps one after the other, those of a group in any order.

struct DecorStepOrList : Component {};

// One piece of work. With variants the player chooses one of them; without, something only goes.
class DecorStep : public DecorStepOrList {
public:
    int cost = 0;                                       // coupons, for the first time
    Optional<SceneObject> removeObject;                 // stands there until it is done
    std::vector<Optional<DecorVariant>> decorVariants;
    std::vector<SpriteRef> decorIcons;                  // one for each
    Optional<SceneObject> placeholder;                  // its outline, while it can be done
    std::vector<Optional<SceneObject>> since;               // what comes with it, whatever is chosen: a view, a fire
    Ref<Transform> actionPos, popupArrowPos;            // the middle of its ring, and of its opened popup
    SpriteRef actionIcon;
    bool scaleAnim = true;                              // a new choice swells; else it only flashes
    DecorAnim destructionAnim, finishAnim;
    FIELDS(cost, removeObject, ("variant", decorVariants), decorIcons, placeholder, since, actionPos, popupArrowPos, actionIcon, scaleAnim,
           destructionAnim, finishAnim)
    Listeners<> onSelected, onActionSuccess, onCancel, onDecorVariantClicked;

    void Validate() const;                              // throws what is wrong with it
    void Init(int newRoomDecorId, int newStepIdx, App& newApp);
    void SetVariant(int newVariant, bool animate);      // from 1; 0: as found
    void SetNoneState();
    void SetAvailableState();
    void PlayDestructionAnim() { destructionAnim.PlayRunAnim(); }
    void PlayFinishAnimator() { finishAnim.PlayRunAnim(); }
    bool IsSimpleStep() const { return decorVariants.empty(); }
    bool HasMultipleVariants() const { return decorVariants.size() > 1; }
    int StepIdx() const { return stepIdx; }             // of all steps of the room
    int Variant() const { return variant; }             // what is seen now; the player's own may be another one
    ActionPopup* Popup() const { return actionPopup.get(); }            // null: it never could be done yet
    void OnLateUpdate() override;

private:
    void ShowPlaceholder(bool show);
    void OnActionSuccess();
    App* app = nullptr;
    int roomDecorId = 0, stepIdx = 0, variant = 0;
    Ref<ActionPopup> actionPopup;                       // made when the step can be done for the first time
};

class DecorStepList : public DecorStepOrList {
public:
    std::vector<Ref<DecorStepOrList>> steps;
    FIELDS(steps)
    Listeners<DecorStep&> onStepAction, onDecorVariantClicked;

    // For the room's outermost list only. The provider gives the player's state of the room.
    void Init(std::function<const PlayerRoomDecor&()> provider, App& app);
    const std::vector<DecorStep*>& AllSteps();          // those of groups too; the save counts in this order
    std::vector<int> GetAvailableStepIndices();
    void SetDecorStates();
    void SetNoneDecorStates();
    void OnCreated() override;                          // a step may have been switched off while its room was drawn

private:
    std::function<const PlayerRoomDecor&()> playerRoomDecorProvider;
    std::optional<std::vector<DecorStep*>> allSteps;
    DecorStep* selectedStep = nullptr;                  // whose popup is open
};
