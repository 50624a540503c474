#pragma once
#include "player/state/RoomDecors.h"
#include "rooms/ActionPopup.h"
#include "rooms/DecorVariant.h"

// The steps that decorate a room, in their order: single steps are done one after the other, the steps of a group in any order.

struct DecorStepOrList : Component {};

// One step of decorating. If it has variants, the player chooses one of them; if not, it only removes something.
class DecorStep : public DecorStepOrList {
public:
    int cost = 0;                       // in coupons; choosing another variant later is free
    Optional<SceneObject> removeObject; // shown until the step is done
    std::vector<Optional<DecorVariant>> decorVariants;
    std::vector<SpriteRef> decorIcons;        // one for each variant
    Optional<SceneObject> placeholder;        // outline, shown while the step is available
    std::vector<Optional<SceneObject>> since; // other objects that appear with this step, in every variant
    Ref<Transform> actionPos, popupArrowPos;  // centre of the step's button; centre of the card that it opens
    SpriteRef actionIcon;
    bool scaleAnim = true; // true: a new choice grows into place; false: it only flashes
    DecorAnim destructionAnim, finishAnim;
    FIELDS(cost, removeObject, ("variant", decorVariants), decorIcons, placeholder, since, actionPos, popupArrowPos, actionIcon, scaleAnim,
           destructionAnim, finishAnim)
    Listeners<> onSelected, onActionSuccess, onCancel, onDecorVariantClicked;

    void Validate() const; // throws if a part is missing or wrong
    void Init(int newRoomDecorId, int newStepIdx, App& newApp);
    void SetVariant(int newVariant, bool animate); // variants count from 1; 0: the step isn't done yet
    // Loads everything that choosing a variant can show, so that it appears immediately. In each frame only one picture, because large ones
    // take time.
    void LoadPictures() { Start(LoadOneByOne()); }
    void UnloadHidden() const; // releases the pictures of a finished step that can't be seen
    void SetNoneState();
    void SetAvailableState();
    void PlayDestructionAnim() { destructionAnim.PlayRunAnim(); }
    void PlayFinishAnimator() { finishAnim.PlayRunAnim(); }
    bool IsSimpleStep() const { return decorVariants.empty(); }
    bool HasMultipleVariants() const { return decorVariants.size() > 1; }
    int StepIdx() const { return stepIdx; } // index among all steps of the room
    // The variant on the screen; while the player is choosing, it may differ from the saved one.
    int Variant() const { return variant; }
    ActionPopup* Popup() const { return actionPopup.get(); } // null: the step hasn't been available during this visit
    void OnLateUpdate() override;

private:
    void ShowPlaceholder(bool show);
    void OnActionSuccess();
    Task<> LoadOneByOne() const;
    App* app = nullptr;
    int roomDecorId = 0, stepIdx = 0, variant = 0;
    Ref<ActionPopup> actionPopup; // created when the step first becomes available
};

class DecorStepList : public DecorStepOrList {
public:
    std::vector<Ref<DecorStepOrList>> steps;
    FIELDS(steps)
    Listeners<DecorStep&> onStepAction, onDecorVariantClicked;

    // Called only for the room's outermost list. The provider returns the player's state of the room.
    void Init(std::function<const PlayerRoomDecor&()> provider, App& app);
    const std::vector<DecorStep*>& AllSteps(); // including those of groups; the save numbers them in this order
    std::vector<int> GetAvailableStepIndices();
    void SetDecorStates();
    void SetNoneDecorStates();
    void OnCreated() override; // activates every step, in case one was left hidden when the room was designed

private:
    std::function<const PlayerRoomDecor&()> playerRoomDecorProvider;
    std::optional<std::vector<DecorStep*>> allSteps;
    DecorStep* selectedStep = nullptr; // the step whose popup is open
};
