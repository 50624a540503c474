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

    Pending<> Task() const;                             // done at the next signal; until then all calls return the same Pending
    void SetResult() const;
    // Cancels all waiting tasks. If there were any, tasks that wait from now on are cancelled, too, until the next signal.
    void SetCancel() const;
    // Both functions set the signal after `timeoutSeconds`, even if it was set earlier. TaskOrTimeout also waits for the next
    // signal.
    ::Task<> ResultOnTimeout(this TaskTrigger self, float timeoutSeconds);
    ::Task<> TaskOrTimeout(this TaskTrigger self, float timeoutSeconds);

    static TaskTrigger Complete();                      // returns a trigger that never makes a task wait

private:
    struct State;
    TaskTrigger() = default;
    std::shared_ptr<State> state;                       // null: no task ever has to wait
};
