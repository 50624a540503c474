#pragma once
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <vector>
#include "engine/Errors.h"
#include "engine/Owner.h"

// Coroutines for everything that takes time. Their code reads from top to bottom:
//
//     Task<> BankPopup::OnBuy(Product product) {
//         buyBtn->SetInteractable(false);
//         auto receipt = co_await app.pay.Buy(product);    // ends here if the popup is closed meanwhile
//         if (receipt) co_await FlyCoinsTo(coinsPane);
//         co_await Seconds(0.5f);
//     }
//     popup.Start(popup.OnBuy(product));
//
// A Task starts when it is awaited or started on an Owner, and only one task can await it. For a result that several tasks await, or
// that other code sets, use a Pending, which a CompletionSource or Start returns.
//
// Awaiting something that is cancelled throws a CancelledError. A task that nothing awaits logs its error, unless it was cancelled. Once
// its owner is destroyed, a task doesn't get past its next co_await, and doesn't return to the task that awaits it.
//
// A lambda's captures are destroyed with the lambda, not with the coroutine: write [x](this auto) -> Task<> {…}, which copies them into
// the coroutine. Never write new T(co_await …): it leaks if the task ends there.

// A started task and all tasks that it awaits, directly or indirectly: only one of them runs or waits at any time.
struct TaskChain {
    Owner* owner = nullptr; // null once the owner is destroyed or has stopped the task
    std::coroutine_handle<> top;
    bool running = false, ending = false;

    TaskChain(Owner& owner, std::coroutine_handle<> top);
    ~TaskChain();
    void Resume(std::coroutine_handle<> at); // may delete this TaskChain
    void Stop();                             // ends the tasks immediately, or at the next co_await if one is running

private:
    void LeaveOwner();
    void End();
};

// The point where a task is suspended: an entry in a list of waiting tasks. It is part of the task's coroutine frame, and leaves the list
// when the frame is destroyed.
struct TaskWaiter {
    std::coroutine_handle<> at;
    TaskChain* chain = nullptr;
    template<class P> void Suspend(std::coroutine_handle<P> handle) { at = handle, chain = handle.promise().chain; }
    void Resume() { chain->Resume(at); }
};

struct TaskPromiseBase {
    TaskChain* chain = nullptr;
    std::coroutine_handle<> awaitedBy = std::noop_coroutine();
    std::exception_ptr error;

    std::coroutine_handle<> Next() noexcept; // the coroutine to resume when this task has ended; none if its owner is gone

    struct Finish {
        bool await_ready() noexcept { return false; }
        template<class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> h) noexcept { return h.promise().Next(); }
        void await_resume() noexcept {}
    };
    std::suspend_always initial_suspend() noexcept { return {}; }
    Finish final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
};
template<class T> struct TaskPromise : TaskPromiseBase {
    std::optional<T> value;
    template<class U> void return_value(U&& result) { value.emplace(std::forward<U>(result)); }
    T Take() {
        if (error) std::rethrow_exception(error);
        return std::move(*value);
    }
};
template<> struct TaskPromise<void> : TaskPromiseBase {
    void return_void() {}
    void Take() {
        if (error) std::rethrow_exception(error);
    }
};

template<class T = void> class [[nodiscard]] Task {
public:
    struct promise_type : TaskPromise<T> {
        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    };
    Task(Task&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Task() {
        if (handle) handle.destroy();
    }

    bool await_ready() const { return false; }
    template<class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> waiter) {
        TaskChain* chain = waiter.promise().chain;
        handle.promise().chain = chain;
        handle.promise().awaitedBy = waiter;
        // A stopped task doesn't start the task that it awaits.
        return chain->owner ? std::coroutine_handle<>(handle) : std::noop_coroutine();
    }
    T await_resume() { return handle.promise().Take(); }

private:
    friend class Owner;
    explicit Task(std::coroutine_handle<promise_type> handle) : handle(handle) {}
    std::coroutine_handle<promise_type> handle;
};

// ---- results that several tasks may await

struct PendingWaiter : TaskWaiter {
    std::list<PendingWaiter*>::iterator place;
    bool queued = false;
};

struct PendingStateBase : std::enable_shared_from_this<PendingStateBase> {
    bool done = false, awaited = false;
    std::exception_ptr error;
    std::list<PendingWaiter*> waiters;
    TaskChain* task = nullptr; // the started task that produces the result, while it runs
    std::string startedOn;

    void Finish();                        // resumes all waiting tasks, in the order in which they began to wait
    void Fail(std::exception_ptr reason); // does nothing if there is a result already
    void Cancel();
    void LogUnseenError(); // called at the end of the frame, or when the last Pending is destroyed
    virtual ~PendingStateBase() { LogUnseenError(); }
};
template<class T> struct PendingState : PendingStateBase {
    std::optional<T> value;
    T Get() { return *value; }
};
template<> struct PendingState<void> : PendingStateBase {
    void Get() {}
};

// A result that will be available later. Copies share it, and any number of tasks may await it.
template<class T = void> class Pending {
public:
    bool IsDone() const { return state->done; }
    bool IsCancelled() const;
    void Stop() { // ends the started task; tasks that await it are cancelled
        if (state->task) state->task->Stop();
    }

    struct Waiter : PendingWaiter {
        std::shared_ptr<PendingState<T>> state;
        explicit Waiter(std::shared_ptr<PendingState<T>> state) : state(std::move(state)) {}
        Waiter(const Waiter&) = delete;
        ~Waiter() {
            if (queued) state->waiters.erase(place);
        }
        bool await_ready() const { return false; }
        template<class P> bool await_suspend(std::coroutine_handle<P> h) {
            Suspend(h);
            if (state->done) return !chain->owner;
            place = state->waiters.insert(state->waiters.end(), this);
            return queued = true;
        }
        T await_resume() {
            state->awaited = true;
            if (state->error) std::rethrow_exception(state->error);
            return state->Get();
        }
    };
    Waiter operator co_await() const { return Waiter(state); }

    static Pending Done() requires std::is_void_v<T> { // returns a Pending that is already done
        Pending ready(std::make_shared<PendingState<T>>());
        ready.state->done = true;
        return ready;
    }

private:
    friend class Owner;
    template<class> friend class CompletionSource;
    explicit Pending(std::shared_ptr<PendingState<T>> state) : state(std::move(state)) {}
    std::shared_ptr<PendingState<T>> state;
};

// Sets the result of a Pending. Only the first call of Set, Fail or Cancel counts. Destroying the source doesn't cancel the Pending.
template<class T = void> class CompletionSource {
public:
    CompletionSource() : state(std::make_shared<PendingState<T>>()) { state->awaited = true; }
    Pending<T> Get() const { return Pending<T>(state); }
    bool IsDone() const { return state->done; }
    template<class... U> void Set(U&&... value) {
        if (state->done) return;
        if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<U>(value)...);
        state->Finish();
    }
    void Fail(std::exception_ptr error) { state->Fail(std::move(error)); }
    void Cancel() { state->Cancel(); }

private:
    std::shared_ptr<PendingState<T>> state;
};

// ---- waiting for a frame, a time or a condition (Loop.h resumes these tasks)

struct LoopWait : TaskWaiter {
    enum class Phase { frame, endOfFrame } phase = Phase::frame;
    double due = 0;                  // game time at which the wait ends
    std::function<bool()> condition; // empty if the task waits only for `due`
    uint64_t ticket = 0;             // place in the queue; 0: this task isn't waiting
    int64_t since = 0;               // the frame in which the wait began
    std::exception_ptr error;        // thrown by the condition

    LoopWait(Phase phase, double due, std::function<bool()> condition = {}) : phase(phase), due(due), condition(std::move(condition)) {}
    LoopWait(const LoopWait&) = delete;
    ~LoopWait();
    bool await_ready() const { return false; }
    template<class P> void await_suspend(std::coroutine_handle<P> h) {
        Suspend(h);
        Enqueue();
    }
    void await_resume() {
        if (error) std::rethrow_exception(error);
    }

private:
    void Enqueue();
};

LoopWait NextFrame();
LoopWait Seconds(float seconds);                 // waits in game time; resumes in a later frame even after 0 seconds
LoopWait EndOfFrame();                           // waits until this frame has been drawn
LoopWait Until(std::function<bool()> condition); // checks the condition once a frame, starting with the next frame

// Returns the index of the first task to end; the others are stopped.
Task<size_t> WhenAny(std::vector<Task<>> tasks);
Task<> WhenAll(std::vector<Task<>> tasks); // the first error stops all tasks
template<std::same_as<Task<>>... Tasks> std::vector<Task<>> ListOf(Tasks... tasks) {
    std::vector<Task<>> list;
    (list.push_back(std::move(tasks)), ...);
    return list;
}
template<std::same_as<Task<>>... Tasks> Task<size_t> WhenAny(Tasks... tasks) { return WhenAny(ListOf(std::move(tasks)...)); }
template<std::same_as<Task<>>... Tasks> Task<> WhenAll(Tasks... tasks) { return WhenAll(ListOf(std::move(tasks)...)); }
Task<bool> WithTimeout(Task<> task, float seconds); // false if time ran out; the task is then stopped

// ---- starting

template<class T> Task<> RunStarted(Task<T> task, std::shared_ptr<PendingState<T>> state) {
    // If the coroutine is destroyed before the task has ended, tasks that await the result are cancelled.
    struct CancelIfLeft {
        PendingStateBase& state;
        ~CancelIfLeft() {
            state.task = nullptr;
            state.Cancel();
        }
    } guard{*state};
    try {
        if constexpr (std::is_void_v<T>) co_await task;
        else state->value.emplace(co_await task);
    } catch (...) {
        state->task = nullptr;
        state->Fail(std::current_exception());
        co_return;
    }
    state->task = nullptr;
    state->Finish();
}

template<class T> Pending<T> Owner::Start(Task<T> task) {
    auto state = std::make_shared<PendingState<T>>();
    Pending<T> pending(state);
    if (IsGone()) {
        state->Cancel();
        return pending;
    }
    state->startedOn = Describe();
    Task<> run = RunStarted(std::move(task), state);
    auto top = std::exchange(run.handle, {});
    TaskChain* chain = new TaskChain(*this, top);
    top.promise().chain = chain;
    state->task = chain;
    chain->Resume(top);
    return pending;
}

template<class T> bool Pending<T>::IsCancelled() const {
    if (!state->error) return false;
    try {
        std::rethrow_exception(state->error);
    } catch (const CancelledError&) {
        return true;
    } catch (...) {
        return false;
    }
}
