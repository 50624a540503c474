#pragma once
#include <optional>
#include "engine/Task.h"

class SceneObject;

// A signal that tasks can wait for repeatedly, such as the end of a clip or the landing of icons. The code that makes it happen calls
// SetResult. When the scene object is destroyed, waiting tasks are cancelled. Copies share the signal.
//
//     animator.SetTrigger("open");
//     co_await trigger.Task();
//
// A signal that is set while no task waits for it is lost.
class TaskTrigger {
public:
    explicit TaskTrigger(const SceneObject& object);

    Pending<> Task() const; // done at the next signal; until then all calls return the same Pending
    void SetResult() const;
    // Cancels all waiting tasks, and those that start to wait before the next signal. Does nothing if no task is waiting.
    void SetCancel() const;
    // ResultOnTimeout sets the signal after `timeoutSeconds`. TaskOrTimeout waits for the next signal, but sets it itself after
    // `timeoutSeconds`. An earlier signal doesn't stop this timer, so the signal is then set a second time.
    ::Task<> ResultOnTimeout(this TaskTrigger self, float timeoutSeconds);
    ::Task<> TaskOrTimeout(this TaskTrigger self, float timeoutSeconds);

    static TaskTrigger Complete(); // returns a trigger that never makes a task wait

private:
    struct State;
    TaskTrigger() = default;
    std::shared_ptr<State> state; // null: no task ever has to wait
};
