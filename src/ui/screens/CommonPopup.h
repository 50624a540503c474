#pragma once
#include "engine/motion/Animator.h"
#include "engine/ui/Selectable.h"
#include "ui/screens/BasePopup.h"

// The standard popup: a window that bounces in over a veil, which darkens the screen. Its template uses the fragment PopupFrame.
// If the template has an animator, the animator's clips replace the bounce. They end with the calls "OnAnimOpened" and
// "OnAnimClosed".
class CommonPopup : public BasePopup, public AnimationCallHandler {
public:
    static constexpr float scaleTweenDuration = 0.25f; // seconds
    static constexpr float rootTargetScale = 1;

    Ref<Button> blackVeil;       // covers the screen behind the window
    Ref<RectTransform> root;     // the window
    Optional<Animator> animator; // must be disabled in the template: opening the popup enables it
    std::string animatorOpenTrigger = "open", animatorCloseTrigger = "close";
    Listeners<> onAnimOpened, onAnimClosed;
    FIELDS(blackVeil, root, animator, animatorOpenTrigger, animatorCloseTrigger)

    // Brightens the screen slowly, after `delay` seconds: otherwise the bright town would flash up before the next popup's veil. It begins
    // at `darkness`, where 1 is as dark as behind a popup.
    static void UncoverInDusk(float delay, float darkness = 1);
    void HideCloseButton(); // for popups whose other buttons are enough
    void HideTitle();       // for messages without a title
    void OnAnimOpened() { onAnimOpened(); }
    void OnAnimClosed() { onAnimClosed(); }
    void OnAnimationCall(const std::string& operation) override;

    void Show(Callback onComplete = {}) override;
    void OnLateUpdate() override;

protected:
    void InitBindings() override;
    void SetInitialState() override;
    void SetInteractable(bool interactable) override;
    // Arranges the parts for the current size of the screen. Called before the popup is shown, and whenever that size changes.
    virtual void ArrangeParts();
    virtual Vec2 PlaceOfWindow() const { return designedPlace; } // where the open window is on the current screen, if there is room

private:
    static CommonPopup& Of(BasePopup& popup) { return static_cast<CommonPopup&>(popup); }
    static void CommonInitialState(BasePopup& popup);
    static void ScaleShowAnim(BasePopup& popup, Callback onComplete);
    static void ScaleHideAnim(BasePopup& popup, Callback onComplete);
    static void AnimatorShowAnim(BasePopup& popup, Callback onComplete);
    static void AnimatorHideAnim(BasePopup& popup, Callback onComplete);
    void PlayTrigger(const std::string& trigger, Listeners<>& end, Callback atEnd, Callback onComplete);
    Button& GetBlackVeil() const;
    RectTransform& GetRoot() const;
    Image& VeilImage() const;
    void FitToScreen(); // scales the window so that it fits, unless it always fills the screen

    Vec2 fittedTo;                  // the screen's size at the last call of FitToScreen
    Vec2 designedPlace;             // the window's place in the template
    std::optional<Color> veilColor; // the veil's colour when the popup was first shown
    ListenerId clipEnd;             // listens for the end of the current clip
};
