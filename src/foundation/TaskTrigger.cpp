#include "foundation/TaskTrigger.h"
#include "engine/scene/SceneObject.h"

// A task on `owner`, the object's Transform, runs until the object is destroyed, and then cancels all waiting tasks.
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
        co_await CompletionSource<>().Get();            // waits forever, until the owner ends this task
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
    // This timer isn't stopped if the signal is set earlier. It then sets the signal again.
    if (self.state && self.state->owner) self.state->owner->Start(self.ResultOnTimeout(timeoutSeconds));
    co_await wait;
}
