#include "engine/Task.h"
#include <algorithm>
#include <map>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/Loop.h"

// ---- owners and their tasks

static int runningCount = 0;

TaskChain::TaskChain(Owner& owner, std::coroutine_handle<> top) : owner(&owner), top(top) {
    owner.chains.push_back(this);
    ++runningCount;
}
TaskChain::~TaskChain() { --runningCount; }

void TaskChain::Resume(std::coroutine_handle<> at) {
    if (owner && owner->IsGone()) return Stop(); // its owner is being destroyed, but hasn't stopped it yet
    running = true;
    at.resume();
    running = false;
    if (!owner || top.done()) End();
}

void TaskChain::Stop() {
    if (ending) return;
    LeaveOwner();
    if (!running) End(); // otherwise Resume calls End when the task suspends
}

void TaskChain::LeaveOwner() {
    if (owner) std::erase(owner->chains, this);
    owner = nullptr;
}

void TaskChain::End() {
    ending = true;
    LeaveOwner();
    top.destroy(); // first, because destructors in the coroutine frame may still use this chain
    delete this;
}

static void LogUnlessCancelled(std::string_view who, const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const CancelledError&) {
    } catch (...) {
        EngineLog::Error(who, error);
    }
}

std::coroutine_handle<> TaskPromiseBase::Next() noexcept {
    // A finished task normally resumes the task that awaits it. In a stopped chain, which has no owner, only the outermost task
    // (`top`) is still resumed, because it sets the result of the Pending.
    if (chain->owner || awaitedBy == chain->top) return awaitedBy;
    if (error) LogUnlessCancelled("Task", error);
    return std::noop_coroutine();
}

Owner::~Owner() {
    EndLife();
    StopAll();
}

void Owner::StopAll() {
    while (!chains.empty()) chains.front()->Stop();
}

int Owner::RunningCount() { return runningCount; }

static Task<> CallAfter(float seconds, std::function<void()> call) {
    co_await Seconds(seconds);
    call();
}
static Task<> CallEvery(std::string owner, float firstAfter, float every, std::function<void()> call) {
    for (double due = Clock::Time() + firstAfter;; due = std::max(due + every, Clock::Time())) {
        co_await LoopWait(LoopWait::Phase::frame, due);
        try {
            call();
        } catch (...) {
            EngineLog::Error(owner, std::current_exception());
        }
    }
}
Pending<void> Owner::Invoke(float seconds, std::function<void()> call) { return Start(CallAfter(seconds, std::move(call))); }
Pending<void> Owner::InvokeRepeating(float firstAfter, float every, std::function<void()> call) {
    return Start(CallEvery(Describe(), firstAfter, every, std::move(call)));
}

// ---- results that several tasks may await

void PendingStateBase::Finish() {
    auto keep = shared_from_this();
    done = true;
    while (!waiters.empty()) {
        PendingWaiter* waiter = waiters.front();
        waiters.pop_front();
        waiter->queued = false;
        waiter->Resume();
    }
}

// Results that failed while no task awaited them. They are logged at the end of the frame; until then a task may still await them.
static std::vector<std::weak_ptr<PendingStateBase>> failedUnseen;

void PendingStateBase::Fail(std::exception_ptr reason) {
    if (done) return;
    error = std::move(reason);
    if (!awaited && waiters.empty()) failedUnseen.push_back(weak_from_this());
    Finish();
}
void PendingStateBase::Cancel() {
    if (done) return;
    error = std::make_exception_ptr(CancelledError());
    Finish();
}
void PendingStateBase::LogUnseenError() {
    if (error && !std::exchange(awaited, true)) LogUnlessCancelled(startedOn, error);
}

// ---- the loop

// Sorted by ticket, so that tasks resume in the order in which they began to wait, whatever is added or removed meanwhile.
static std::map<uint64_t, LoopWait*> queues[2];
static uint64_t lastTicket = 0;

static std::map<uint64_t, LoopWait*>& QueueOf(LoopWait::Phase phase) { return queues[static_cast<int>(phase)]; }

void LoopWait::Enqueue() {
    ticket = ++lastTicket;
    since = Clock::Frame();
    QueueOf(phase).emplace(ticket, this);
}
LoopWait::~LoopWait() {
    if (ticket) QueueOf(phase).erase(ticket);
}

// Checks the condition of `wait`. The condition may end the waiting task, which destroys `wait`. So afterwards `wait` is only
// used if its ticket is still in the queue.
static bool Ask(uint64_t ticket, LoopWait& wait) {
    auto condition = std::move(wait.condition);
    bool holds = false;
    std::exception_ptr error;
    try {
        holds = condition();
    } catch (...) {
        error = std::current_exception();
    }
    if (!QueueOf(LoopWait::Phase::frame).contains(ticket)) return false;
    wait.condition = std::move(condition);
    wait.error = error;
    return holds || error;
}

static void Run(LoopWait::Phase phase) {
    constexpr double rounding = 5e-7; // seconds: half of the clock's smallest step
    auto& queue = QueueOf(phase);
    const uint64_t end = lastTicket; // waits that are added meanwhile are for the next frame
    const double now = Clock::Time() + rounding;
    for (auto it = queue.begin(); it != queue.end() && it->first <= end;) {
        auto [ticket, wait] = *it;
        const bool isDue = phase == LoopWait::Phase::endOfFrame || (wait->since < Clock::Frame() && wait->due <= now);
        if (isDue && (!wait->condition || Ask(ticket, *wait))) {
            queue.erase(ticket);
            wait->ticket = 0;
            wait->Resume();
        }
        it = queue.upper_bound(ticket);
    }
}

void Loop::RunWaits() { Run(LoopWait::Phase::frame); }
void Loop::RunEndOfFrame() {
    Run(LoopWait::Phase::endOfFrame);
    for (auto& failed : std::exchange(failedUnseen, {}))
        if (auto state = failed.lock()) state->LogUnseenError();
}
int Loop::WaitCount() { return static_cast<int>(queues[0].size() + queues[1].size()); }

LoopWait NextFrame() { return LoopWait(LoopWait::Phase::frame, 0); }
LoopWait Seconds(float seconds) { return LoopWait(LoopWait::Phase::frame, Clock::Time() + seconds); }
LoopWait EndOfFrame() { return LoopWait(LoopWait::Phase::endOfFrame, 0); }
LoopWait Until(std::function<bool()> condition) { return LoopWait(LoopWait::Phase::frame, 0, std::move(condition)); }

// ---- tasks in parallel; their owner is a local variable of the waiting task, so none of them outlives that task

static Task<> Branch(Task<> task, size_t index, CompletionSource<size_t> ended) {
    try {
        co_await task;
    } catch (...) {
        ended.Fail(std::current_exception());
        co_return;
    }
    ended.Set(index);
}

Task<size_t> WhenAny(std::vector<Task<>> tasks) {
    Owner branches;
    CompletionSource<size_t> first;
    for (size_t i = 0; i < tasks.size() && !first.IsDone(); ++i) branches.Start(Branch(std::move(tasks[i]), i, first));
    co_return co_await first.Get();
}

static Task<> CountDown(Task<> task, std::shared_ptr<size_t> left, CompletionSource<> all) {
    try {
        co_await task;
    } catch (...) {
        all.Fail(std::current_exception());
        co_return;
    }
    if (--*left == 0) all.Set();
}

Task<> WhenAll(std::vector<Task<>> tasks) {
    if (tasks.empty()) co_return;
    Owner branches;
    CompletionSource<> all;
    auto left = std::make_shared<size_t>(tasks.size());
    for (auto& task : tasks) branches.Start(CountDown(std::move(task), left, all));
    co_await all.Get();
}

static Task<> Wait(float seconds) { co_await Seconds(seconds); }

Task<bool> WithTimeout(Task<> task, float seconds) {
    std::vector<Task<>> both;
    both.push_back(std::move(task));
    both.push_back(Wait(seconds));
    co_return co_await WhenAny(std::move(both)) == 0;
}
