#pragma once
#include "ui/tasks/UITask.h"

// A task that runs a function. It fills the time between popups: with a pause, a command or the choice of the next popup.
//
//     tasks.Enqueue(SimpleUITask::New([](auto finished) { FlyCoins(finished); }));
class SimpleUITask : public UITask, public std::enable_shared_from_this<SimpleUITask> {
public:
    using Finished = std::function<void()>;
    using Action = std::function<void(Finished)>; // must call `finished` once, now or later
    using TaskFn = std::function<UITaskRef()>;

    static std::shared_ptr<SimpleUITask> New(Action action);
    static std::shared_ptr<SimpleUITask> New(std::function<void()> action); // finishes as soon as `action` returns
    // When this task starts, it calls taskFn. Then it runs the returned task and all tasks chained to that one, and finishes
    // together with the last of them. If taskFn returns null, it finishes immediately, and throws unless allowNull is set.
    static std::shared_ptr<SimpleUITask> New(TaskFn taskFn, bool allowNull);
    static std::shared_ptr<SimpleUITask> Empty() {
        return New([] {});
    }
    static std::shared_ptr<SimpleUITask> With(const std::function<void(const std::shared_ptr<SimpleUITask>&)>& selfFn);
    static std::shared_ptr<SimpleUITask> WaitForSeconds(float seconds); // in game time

    std::string ToString() const override { return "SimpleUITask"; }

protected:
    void OnStartTask() override;

private:
    friend class UITaskTools;
    using Work = std::function<void(const SimpleUITask& self, Finished finished)>;
    static std::shared_ptr<SimpleUITask> Make(Work work);
    Work work;
};

// Chains, joins and awaits tasks of any kind. Each operation returns the last task of the resulting chain, so that another task
// can be appended.
class UITaskTools {
public:
    template<class Task> static Task With(Task self, const std::function<void(const Task&)>& selfFn) {
        selfFn(self);
        return self;
    }
    // Appends the task to the chain that begins at `self`. Without a `self`, the task begins a new chain.
    static UITaskRef AndThen(const UITaskRef& self, UITaskRef task);
    static UITaskRef AndThen(const UITaskRef& self, std::nullptr_t) { return self; }
    static UITaskRef AndThenNullable(const UITaskRef& self, UITaskRef task) { return AndThen(self, std::move(task)); }
    static UITaskRef AndThenNullableFn(const UITaskRef& self, SimpleUITask::TaskFn taskFn); // taskFn is called when its turn comes
    template<class Action> requires(std::is_invocable_v<Action> && !std::is_convertible_v<Action, UITaskRef>)
    static UITaskRef AndThen(const UITaskRef& self, Action action) {
        if constexpr (std::is_void_v<std::invoke_result_t<Action>>)
            return AndThen(self, UITaskRef(SimpleUITask::New(std::function<void()>(std::move(action)))));
        else return AndThenNullableFn(self, std::move(action));
    }

    static UITaskRef AsUiTask(SimpleUITask::Action action) { return SimpleUITask::New(std::move(action)); }
    template<class Action, class T1> static UITaskRef AsUiTask(Action action, T1 t1) {
        return SimpleUITask::New(SimpleUITask::Action(
            [action = std::move(action), t1 = std::move(t1)](SimpleUITask::Finished finished) { action(t1, std::move(finished)); }));
    }
    static UITaskRef ParallelWith(const UITaskRef& t1, const UITaskRef& t2); // finishes when both chains have finished

    // For callers that wait with co_await. These functions don't start the task. If the task can never finish, the wait is
    // cancelled.
    static Pending<> ToTaskOnFinish(UITask& uiTask) { return Await(uiTask.onFinish); }
    static Pending<> ToTaskOnEndQueue(UITask& uiTask) { return Await(uiTask.onEndQueue); }

private:
    static Pending<> Await(Listeners<>& moment);
};
