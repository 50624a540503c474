#pragma once
#include "ui/events/UIEventManager.h"
#include "ui/screens/TweenKeeper.h"
#include "ui/tasks/UITask.h"

// The base of all popups and full screens. Each is a task: its own Init fills it and ends with Initialized(); its screen's
// UITaskManager queues it and shows it when its turn comes; a button closes it with HideAndClose().
//
//     class GiftPopup : public CommonPopup {
//     public:
//         static constexpr UseTemplate useTemplate{"GiftPopup"};
//         GiftPopup& Init(int coins) { … Initialized(); return *this; }
//     };
//
// While its object is enabled, a popup receives all UI events through OnUiEvent. It misses those that arrive while GoIn hides it, so its
// Show must update what depends on them.
class BasePopup : public UIEventComponent, public UITask {
public:
    using Callback = std::function<void()>;
    using Anim = std::function<void(BasePopup&, Callback onComplete)>;

    // How the popup appears and disappears. Derived popups set their own in InitBindings.
    std::function<void(BasePopup&)> initialState = DefaultInitialState;
    Anim showAnim = DefaultShowAnim, hideAnim = DefaultHideAnim;
    static void DefaultInitialState(BasePopup&) {}
    static void DefaultShowAnim(BasePopup& popup, Callback onComplete);
    static void DefaultHideAnim(BasePopup& popup, Callback onComplete);

    void Initialized();
    // Open another popup or run any other task. GoIn hides this popup until the task has ended; GoInSubtask leaves this popup
    // visible.
    void GoIn(const UITaskRef& task);
    void GoInSubtask(const UITaskRef& task);
    void FinishAndClose();                               // immediately, without the animation
    virtual void HideAndClose(Callback onComplete = {}); // if it is closing already: throws with an onComplete, else does nothing
    virtual void CloseRaw();                             // only destroys the popup's object

    virtual void Show(Callback onComplete = {});
    virtual void Hide(Callback onComplete = {});
    void ShowRaw() { object->SetActive(true); }
    void HideRaw() { object->SetActive(false); }
    bool CanFinish() const { return state >= UITaskState::initialized && state <= UITaskState::finishing; }
    bool IsFinishingOrFinished() const { return state >= UITaskState::finishing; }

    std::string GetTransformName() const;
    std::string FormatMessage(std::string_view text) const;
    std::string ToString() const override { return std::string(Type().name); }

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    virtual const char* ShowLogCategory() const { return "ui.popupShow"; }
    virtual const char* CloseLogCategory() const { return "ui.popupClose"; }
    virtual void InitBindings() {}
    virtual void BeforeFirstShow() {}
    // The popup appears when this is true, or after five seconds. By default, it waits for its pictures.
    virtual bool IsReadyToShow() const;
    virtual void SetInitialState() { initialState(*this); }
    virtual void SetCanvasGroup();
    virtual void SetInteractable(bool interactable);

    void OnStartTask() override;
    void Discard() override { CloseRaw(); }

    // Only one animation runs at a time: a newer one stops the older one, whose onComplete is called then.
    void TakeOverAnim(Callback onComplete);
    void AnimDone();                                       // call it when the running animation has ended
    Sequence NewAnim(Callback atEnd, Callback onComplete); // a new sequence of tweens; calls TakeOverAnim and AnimDone itself
    Ref<CanvasGroup> canvasGroup;                          // on the popup's own object; may be missing

private:
    void RunChild(const UITaskRef& task, UITaskState meanwhile, const char* operation);
    void ChildEnded();
    Task<> ShowWhenReady();
    void Require(bool allowed, const char* message) const;
    void Log(const char* category) const;

    bool hasAppeared = false; // false while the popup waits until it is ready
    Tween anim;
    Callback animWaiter;
    std::shared_ptr<Listeners<>> childEnd; // raised when the child has ended; null if no child is open
    Callback whenChildEnds;                // called when the child has ended, if this popup was closed before
};
