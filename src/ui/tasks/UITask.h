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

// A handle on a task. It shares plain tasks; popups belong to the scene, and it reads as empty once one is gone.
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

// What a task knows of the queue that it runs in. It outlives the queue.
struct UITaskLine {
    UITaskManager* queue = nullptr;
    Ref<const Component> screen;
    UITaskRef running;                                  // of the active chain
    bool IsOver() const;                                // the queue, its screen or the scene is gone: nothing more starts
};

class UITask {
public:
    UITask() = default;
    UITask(const UITask&) = delete;
    virtual ~UITask() { SetNext(nullptr); }

    UITaskState State() const { return state; }
    const UITaskRef& Next() const { return next; }
    void SetNext(UITaskRef task);
    Listeners<> onFinish;                               // this task has finished
    Listeners<> onEndQueue;                             // and so has the last that follows it

    // Only an `initialized` task can start. One that can't start counts as finished for everybody who waits for it, and the
    // error reaches the caller.
    void StartTask();

    virtual std::string ToString() const = 0;           // for messages

protected:
    virtual void OnStartTask() = 0;
    virtual void Discard() {}                           // it is over without having been seen
    void Finish();                                      // tells everybody, and starts what follows
    void HandOver(const UITaskRef& heir);               // whoever waits for this task waits for that one instead
    void StartBehind(const UITaskRef& task) const;      // a task that belongs to the same queue as this one
    UITaskState state = UITaskState::created;

private:
    friend class UITaskManager;
    friend class UITaskTools;
    const UITaskLine* FindLine() const;
    void Forget();                                      // nobody is told of it any more
    bool GivePlaceTo(const UITaskRef& heir);

    UITaskRef next;
    UITask* previous = nullptr;                         // whose `next` it is, until that one ends
    std::shared_ptr<UITaskLine> line;
};
