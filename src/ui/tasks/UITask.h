#pragma once
#include <memory>
#include "engine/Enums.h"
#include "engine/Listeners.h"
#include "engine/scene/SceneObject.h"

// Every popup, flow of screens and timed pause is a task: started once, finished once, and followed by its `next`.
enum class UITaskState { created, initialized, running, shaded, inactive, finishing, finished };
ENUM_NAMES(UITaskState, created, initialized, running, shaded, inactive, finishing, finished)

class UITask;
class UITaskManager;

// A handle to a task. It shares the ownership of plain tasks. Popups belong to the scene: when a popup is destroyed, its handle
// becomes empty.
class UITaskRef {
public:
    UITaskRef() = default;
    UITaskRef(std::nullptr_t) {}
    template<class T> requires std::is_convertible_v<T*, UITask*>
    UITaskRef(std::shared_ptr<T> plain) : shared(std::move(plain)),
                                          task(shared.get()) {}
    template<class T> requires(std::is_convertible_v<T*, UITask*> && std::is_convertible_v<T*, Component*>)
    UITaskRef(T* popup) : task(popup),
                          life(popup) {}
    template<class T> requires(std::is_convertible_v<T*, UITask*> && std::is_convertible_v<T*, Component*>)
    UITaskRef(T& popup) : UITaskRef(&popup) {}
    template<class T> requires(std::is_convertible_v<T*, UITask*> && std::is_convertible_v<T*, Component*>)
    UITaskRef(const Ref<T>& popup) : UITaskRef(popup.get()) {}

    UITask* get() const { return shared || life ? task : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    UITask* operator->() const;
    UITask& operator*() const { return *operator->(); }
    friend bool operator==(const UITaskRef& a, const UITaskRef& b) { return a.get() == b.get(); }

private:
    std::shared_ptr<UITask> shared;
    UITask* task = nullptr;
    Ref<const Component> life;
};

// The data of a queue that its tasks share. It outlives the queue.
struct UITaskQueueData {
    UITaskManager* queue = nullptr;
    Ref<const Component> screen;
    UITaskRef running;   // the queue's current task; null if there is none
    bool IsOver() const; // true if the queue, its screen or the scene is destroyed: no other task starts
};

class UITask {
public:
    UITask() = default;
    UITask(const UITask&) = delete;
    virtual ~UITask() { SetNext(nullptr); }

    UITaskState State() const { return state; }
    const UITaskRef& Next() const { return next; }
    void SetNext(UITaskRef task);
    Listeners<> onFinish;   // raised when this task has finished
    Listeners<> onEndQueue; // raised when this task and all that follow it have finished

    // Only an `initialized` task can start. If a task can't start, it counts as finished for everything that waits for it, and
    // the error is thrown to the caller.
    void StartTask();

    virtual std::string ToString() const = 0; // for log messages

protected:
    virtual void OnStartTask() = 0;
    virtual void Discard() {}                           // called if the task ends without having been shown
    void Finish();                                      // notifies the listeners and starts the next task
    void TransferTo(const UITaskRef& heir);             // everything that waits for this task now waits for `heir`
    void StartInSameQueue(const UITaskRef& task) const; // starts a task in the same queue as this one
    UITaskState state = UITaskState::created;

private:
    friend class UITaskManager;
    friend class UITaskTools;
    const UITaskQueueData* FindQueueData() const;
    void Forget(); // removes the listeners and the link to the next task
    bool ReplaceWith(const UITaskRef& heir);

    UITaskRef next;
    UITask* previous = nullptr; // the task whose `next` is this one, until that task finishes
    std::shared_ptr<UITaskQueueData> queueData;
};
