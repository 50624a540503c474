#include "foundation/async/TaskTrigger.h"
#include "engine/scene/SceneObject.h"

// The signal that all copies of a trigger share. The constructor below starts a task on `owner`, the scene object's Transform.
// When the object is destroyed, that task ends, and cancels all tasks that wait for the signal.
struct TaskTrigger::State {
    Ref<Owner> owner;
    std::optional<CompletionSource<>> source;
};

TaskTrigger::TaskTrigger(const SceneObject& object) : state(std::make_shared<State>()) {
    state->owner = object.transform;
    object.transform->Start([](std::weak_ptr<State> held) -> ::Task<> {
        struct AtEnd {
            std::weak_ptr<State> held;
            ~AtEnd() {
                auto state = held.lock();
                if (state && state->source) state->source->Cancel();
            }
        } atEnd{std::move(held)};
        co_await CompletionSource<>().Get(); // never completes: the owner destroys this task
    }(state));
}
TaskTrigger TaskTrigger::Complete() { return {}; }

Pending<> TaskTrigger::Task() const {
    if (!state) return Pending<>::Done();
    if (!state->source) {
        state->source.emplace();
        if (!state->owner) state->source->Cancel();
    }
    return state->source->Get();
}
void TaskTrigger::SetResult() const {
    if (!state || !state->source) return;
    auto source = std::move(*state->source);
    state->source.reset();
    source.Set();
}
void TaskTrigger::SetCancel() const {
    if (state && state->source) state->source->Cancel();
}

Task<> TaskTrigger::ResultOnTimeout(this TaskTrigger self, float timeoutSeconds) {
    co_await Seconds(timeoutSeconds);
    self.SetResult();
}
Task<> TaskTrigger::TaskOrTimeout(this TaskTrigger self, float timeoutSeconds) {
    Pending<> wait = self.Task();
    // The timer keeps running if the signal is set before the timeout. The signal is then set a second time.
    if (self.state && self.state->owner) self.state->owner->Start(self.ResultOnTimeout(timeoutSeconds));
    co_await wait;
}
