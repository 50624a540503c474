#pragma once
#include <deque>
#include "ui/tasks/UITask.h"

// A screen's task queue. It runs one chain of tasks at a time, so that popups open one after another and never on top of each other.
//
//     UITaskManager tasks{*this};                      // a member of the screen
//     tasks.Enqueue(popup);
//
// It is destroyed with its screen, together with all popups that are waiting in it.
class UITaskManager {
public:
    explicit UITaskManager(const Component& screen);
    ~UITaskManager();
    UITaskManager(const UITaskManager&) = delete;

    UITaskRef Enqueue(UITaskRef task); // if the queue is idle, the task starts before Enqueue returns
    UITaskRef EnqueueNullable(UITaskRef task) { return task ? Enqueue(std::move(task)) : task; }
    // EnqueueUniqueType, HasTask and GetTask look at the waiting tasks, not at the running one. EnqueueUniqueType also takes a
    // function, which creates the task only if no other of its type is waiting:
    //     tasks.EnqueueUniqueType([&]() -> PiggyPopup& { return Templates::Create<PiggyPopup>().Init(app, meta); });
    template<class T> bool EnqueueUniqueType(T&& task) {
        if constexpr (std::invocable<T>) {
            if (HasTask<PlainType<std::invoke_result_t<T>>>()) return false;
            Enqueue(task());
        } else {
            if (HasTask<PlainType<T>>()) return false;
            Enqueue(std::forward<T>(task));
        }
        return true;
    }
    template<class T> bool HasTask() const { return GetTask<T>() != nullptr; }
    template<class T> T* GetTask() const {
        for (auto& task : tasks)
            if (T* found = dynamic_cast<T*>(task.get())) return found;
        return nullptr;
    }
    const UITaskRef& GetActive() const { return active; }
    bool IsBusy() const { return busy; } // stays true while a chain continues after its first popup has been destroyed

    Listeners<const UITaskRef&> onStartQueue;                   // gets the chain's first task, before it starts
    Listeners<const UITaskRef&, const UITaskRef&> onSwitchTask; // gets the first tasks of the ended chain and of the next chain
    Listeners<const UITaskRef&> onEndQueue;                     // gets the first task of the last chain

private:
    friend class UITask;
    // clang-format off
    template<class T> struct Pointee { using Type = std::remove_cvref_t<T>; };
    template<class T> struct Pointee<T*> { using Type = T; };
    template<class T> struct Pointee<std::shared_ptr<T>> { using Type = T; };
    template<class T> struct Pointee<Ref<T>> { using Type = T; };
    // clang-format on
    template<class T> using PlainType = typename Pointee<std::remove_cvref_t<T>>::Type;

    bool TryStartTask(bool recursiveRun, const UITaskRef& finished = {});
    void EndActive();
    bool Replace(const UITask& leaving, const UITaskRef& heir);

    std::deque<UITaskRef> tasks; // waiting
    UITaskRef active;
    bool busy = false;
    std::shared_ptr<UITaskQueueData> queueData;
};
