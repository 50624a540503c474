#pragma once
#include <optional>
#include "engine/Task.h"

class SceneObject;

// A signal that can be waited for again and again: a clip has ended, icons have landed. It is given by whoever makes it
// happen, and cancelled with its scene object. Copies share it.
//
//     animator.SetTrigger("open");
//     co_await trigger.Task();
//
// A signal given before anybody waits is forgotten.
class TaskTrigger {
public:
    explicit TaskTrigger(const SceneObject& object);

    Pending<> Task() const;                             // the next signal; all who ask before it comes get the same one
    void SetResult() const;
    void SetCancel() const;                             // whoever asks from now on is cancelled too, until a signal comes
    // After this time all who wait by then go on, whatever has happened meanwhile.
    ::Task<> ResultOnTimeout(this TaskTrigger self, float timeoutSeconds);
    ::Task<> TaskOrTimeout(this TaskTrigger self, float timeoutSeconds);

    static TaskTrigger Complete();                      // what was never to be waited for

private:
    struct State;
    TaskTrigger() = default;
    std::shared_ptr<State> state;                       // none: complete
};
