#pragma once
#include "ui/events/UIEventManager.h"
#include "ui/screens/TweenKeeper.h"
#include "ui/tasks/UITask.h"

// Every popup and full screen. It is a task: filled by its own Init, which ends with Initialized(); queued in its screen's
// UITaskManager; shown when its turn comes; and closed by a button with HideAndClose().
//
//     class GiftPopup : public CommonPopup {
//     public:
//         static constexpr UseTemplate useTemplate{"GiftPopup"};
//         GiftPopup& Init(int coins) { … Initialized(); return *this; }
//     };
//
// While its object is enabled it hears the bus (OnUiEvent).
class BasePopup : public UIEventComponent, public UITask {
public:
    using Callback = std::function<void()>;
    using Anim = std::function<void(BasePopup&, Callback onComplete)>;

    // How the popup comes and goes. Derived popups set their own in InitBindings.
    std::function<void(BasePopup&)> initialState = DefaultInitialState;
    Anim showAnim = DefaultShowAnim, hideAnim = DefaultHideAnim;
    static void DefaultInitialState(BasePopup&) {}
    static void DefaultShowAnim(BasePopup& popup, Callback onComplete);
    static void DefaultHideAnim(BasePopup& popup, Callback onComplete);

    void Initialized();
    // Runs another task meanwhile: this popup steps aside and comes back, or waits where it is.
    void GoIn(const UITaskRef& task);
    void GoInSubtask(const UITaskRef& task);
    void FinishAndClose();                              // at once, without the animation
    virtual void HideAndClose(Callback onComplete = {});            // does nothing while it closes already
    virtual void CloseRaw();                            // only takes it away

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
    virtual void SetInitialState() { initialState(*this); }
    virtual void SetCanvasGroup();
    virtual void SetInteractable(bool interactable);

    void OnStartTask() override;
    void Discard() override { CloseRaw(); }

    // One animation at a time: a newer one takes over, and whoever waits for the older one is told then.
    void TakeOverAnim(Callback onComplete);
    void AnimDone();                                    // the running one has come to its end
    Sequence NewAnim(Callback atEnd, Callback onComplete);          // both, as a sequence
    Ref<CanvasGroup> canvasGroup;                       // on its own object; may be missing

private:
    void RunChild(const UITaskRef& task, UITaskState meanwhile, const char* operation);
    void ChildEnded();
    Task<> ShowWithPictures();
    void Require(bool allowed, const char* message) const;
    void Log(const char* category) const;

    bool hasAppeared = false;                           // not while it waits for its pictures
    Tween anim;
    Callback animWaiter;
    std::shared_ptr<Listeners<>> childEnd;              // told once the child has ended; none is open: null
    Callback whenChildEnds;                             // what follows, if the popup was closed while a child was open
};
