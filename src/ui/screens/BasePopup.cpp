#include "ui/screens/BasePopup.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "ui/screens/WaitSign.h"
#include "ui/tasks/SimpleUITask.h"
#include "ui/widgets/WhenUpright.h"

static void Call(const BasePopup::Callback& callback) {
    if (callback) callback();
}

void BasePopup::DefaultShowAnim(BasePopup& popup, Callback onComplete) {
    popup.ShowRaw();
    Call(onComplete);
}
void BasePopup::DefaultHideAnim(BasePopup& popup, Callback onComplete) {
    popup.HideRaw();
    Call(onComplete);
}

void BasePopup::OnCreated() {
    InitBindings();
    SetInitialState();
    SetCanvasGroup();
}
void BasePopup::SetCanvasGroup() { canvasGroup = object->Get<CanvasGroup>(); }
void BasePopup::SetInteractable(bool interactable) {
    if (canvasGroup) canvasGroup->interactable = interactable;
}

// ---- messages

std::string BasePopup::GetTransformName() const { return object && !object->IsGone() ? object->name : "<unknown transform.name>"; }
std::string BasePopup::FormatMessage(std::string_view text) const {
    return fmt::format("{} in {} ({})", text, ToString(), GetTransformName());
}
void BasePopup::Require(bool allowed, const char* message) const {
    if (!allowed) throw InvalidOperationError(FormatMessage(fmt::format(fmt::runtime(message), EnumName(state))));
}
void BasePopup::Log(const char* category) const {
    EngineLog::Write(LogLevel::info, category, GetTransformName());
    EngineLog::Breadcrumb(category, GetTransformName());
}

// ---- opening and closing

void BasePopup::Initialized() {
    Require(state == UITaskState::created, "Invalid state to initialize: {}");
    state = UITaskState::initialized;
}

void BasePopup::OnStartTask() {
    Require(state == UITaskState::initialized, "Not initialized to start: {}");
    state = UITaskState::running;
    Log(ShowLogCategory());
    BeforeFirstShow();
    if (IsFinishingOrFinished()) return;
    WhenUpright::Arrange(*object); // first, because it may choose other pictures, which must then be loaded
    if (IsReadyToShow()) Show();
    else Start(ShowWhenReady());
}
bool BasePopup::IsReadyToShow() const { return AreSpritesLoaded(*object); }
// In a browser some pictures may still be downloading: the popup waits for them, but at most for `patience`. Pictures that are still
// missing then appear later.
Task<> BasePopup::ShowWhenReady() {
    static constexpr double patience = 5; // seconds
    auto waits = [&] { return !hasAppeared && state == UITaskState::running && !IsReadyToShow(); };
    for (WaitSign sign; waits() && sign.Wait() < patience;) co_await NextFrame();
    if (!hasAppeared && (state == UITaskState::running || state == UITaskState::inactive)) Show();
}

void BasePopup::Show(Callback onComplete) {
    hasAppeared = true;
    SetInteractable(true);
    showAnim(*this, std::move(onComplete));
}
void BasePopup::Hide(Callback onComplete) {
    SetInteractable(false);
    if (hasAppeared) hideAnim(*this, std::move(onComplete));
    else DefaultHideAnim(*this, std::move(onComplete)); // the closing clip of a popup that never opened would not end
}

void BasePopup::RunChild(const UITaskRef& task, UITaskState meanwhile, const char* message) {
    Require(state == UITaskState::running, message);
    auto end = std::make_shared<Listeners<>>();
    end->Add(this, [this] { ChildEnded(); });
    task->onFinish.Add([end, name = ToString()] { end->InvokeAll(name); });
    state = meanwhile;
    childEnd = std::move(end);
    if (meanwhile == UITaskState::shaded) Hide();
    StartInSameQueue(task);
}
void BasePopup::GoIn(const UITaskRef& task) { RunChild(task, UITaskState::shaded, "Task must be running to call GoIn: {}"); }
void BasePopup::GoInSubtask(const UITaskRef& task) {
    RunChild(task, UITaskState::inactive, "Task must be running to call GoInSubtask: {}");
}

void BasePopup::ChildEnded() {
    childEnd = nullptr;
    if (object->IsBeingDestroyed()) return;
    const bool comesBack = state == UITaskState::shaded;
    if (comesBack || state == UITaskState::inactive) state = UITaskState::running;
    if (comesBack) Show();
    Call(std::exchange(whenChildEnds, nullptr));
}

void BasePopup::HideAndClose(Callback onComplete) {
    if (IsFinishingOrFinished() && !onComplete) return; // the player has tapped again while the popup is closing
    Require(state != UITaskState::finishing, "Unable to call onComplete in HideToFinish while in finishing state");
    Require(CanFinish(), "Invalid state to HideAndClose: {}");
    auto close = [this, onComplete = std::move(onComplete)] {
        if (state != UITaskState::finished) FinishAndClose();
        Call(onComplete);
    };
    if (state == UITaskState::initialized) return close(); // the popup was never shown
    state = UITaskState::finishing;
    auto closeAlone = [this, close = std::move(close)] {
        if (childEnd) whenChildEnds = close;
        else close();
    };
    if (object->IsActive()) return Hide(std::move(closeAlone));
    SetInteractable(false);
    closeAlone();
}

void BasePopup::FinishAndClose() {
    Require(CanFinish(), "Invalid state to finish: {}");
    if (childEnd) { // a child popup is still open, and the next popup must not cover it
        state = UITaskState::finishing;
        HideRaw();
        if (!whenChildEnds) whenChildEnds = [this] { FinishAndClose(); }; // an existing callback also closes this popup
        return;
    }
    Finish();
    CloseRaw();
}

void BasePopup::CloseRaw() {
    Log(CloseLogCategory());
    object->Destroy();
}
void BasePopup::OnDestroyed() {
    if (state == UITaskState::finished) return;
    if (!childEnd) return Finish();          // no child is open: notifies everything that waits for this popup
    const auto rest = SimpleUITask::Empty(); // everything that waits for this popup is notified when its child has closed
    TransferTo(rest);
    childEnd->Add([rest] { rest->StartTask(); });
}

// ---- animations

void BasePopup::TakeOverAnim(Callback onComplete) {
    if (anim.IsActive()) anim.Kill();
    const Callback older = std::exchange(animWaiter, std::move(onComplete));
    Call(older);
}
void BasePopup::AnimDone() { Call(std::exchange(animWaiter, nullptr)); }

Sequence BasePopup::NewAnim(Callback atEnd, Callback onComplete) {
    TakeOverAnim(std::move(onComplete));
    Sequence sequence = TweenKeeper::Sequence(*object);
    sequence.KeepPace(); // because the popup takes no taps until it has opened
    sequence.OnComplete([this, atEnd = std::move(atEnd)] {
        atEnd();
        AnimDone();
    });
    anim = sequence;
    return sequence;
}
