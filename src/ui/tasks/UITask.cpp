#include "ui/tasks/UITask.h"
#include "ui/tasks/UITaskManager.h"

UITask* UITaskRef::operator->() const {
    if (UITask* there = get()) return there;
    throw NullReferenceError(task ? "The popup of this UITaskRef has been destroyed" : "This UITaskRef is empty");
}

bool UITaskQueueData::IsOver() const { return !queue || !screen || screen->object->IsBeingDestroyed(); }

void UITask::SetNext(UITaskRef task) {
    if (next && next->previous == this) next->previous = nullptr;
    next = std::move(task);
    if (next) next->previous = this;
}

void UITask::StartTask() {
    const bool mayStart = state == UITaskState::initialized;
    const bool runsAlready = state > UITaskState::initialized && state < UITaskState::finished;
    try {
        OnStartTask();
    } catch (...) {
        // In two cases the task must not be finished here: if it was already running, it finishes later by itself; if it finished
        // before the error, it has already notified its listeners.
        if (!runsAlready && !(mayStart && state == UITaskState::finished)) {
            state = std::max(state, UITaskState::running); // the task counts as started, so that Finish starts the next task
            Finish();
            Discard();
        }
        throw;
    }
}

void UITask::StartInSameQueue(const UITaskRef& task) const {
    if (!task->queueData) task->queueData = queueData;
    task->StartTask();
}

// Returns the queue in which the task runs, or in which its chain will run; null if the task isn't queued yet.
const UITaskQueueData* UITask::FindQueueData() const {
    const UITask* first = this;
    while (!first->queueData && first->previous) first = first->previous;
    return first->queueData.get();
}

void UITask::Finish() {
    const UITaskState before = std::exchange(state, UITaskState::finished);
    const UITaskQueueData* const its = FindQueueData();
    if (its && its->IsOver()) return Forget();
    if (!its && before <= UITaskState::initialized) { // the task is in no queue, or the task before it was destroyed with its screen
        ReplaceWith(next);
        return Forget();
    }
    const auto finish = std::move(onFinish);
    onFinish.Clear();
    finish.InvokeAll(ToString());
    if (queueData && queueData->IsOver()) return Forget();

    // onEndQueue's listeners are passed to the next task: code that subscribed to the first task of a chain is notified when the last one
    // has finished.
    const bool leads = before != UITaskState::finished && next;
    if (leads) next->onEndQueue.AddAll(onEndQueue);
    const auto endQueue = std::move(onEndQueue);
    onEndQueue.Clear();
    if (before <= UITaskState::initialized && ReplaceWith(next)) {
        if (!leads) endQueue.InvokeAll(ToString());
        return;
    }
    if (!leads) return endQueue.InvokeAll(ToString());
    const UITaskRef following = next;
    following->previous = nullptr;
    if (queueData) queueData->running = following;
    try {
        StartInSameQueue(following);
    } catch (...) {
        EngineLog::Error(ToString(), std::current_exception());
    }
}

// A task that finishes while it is still waiting is replaced by the one after it.
bool UITask::ReplaceWith(const UITaskRef& heir) {
    if (heir) heir->previous = nullptr;
    if (previous) {
        std::exchange(previous, nullptr)->SetNext(heir);
        return true;
    }
    return queueData && queueData->queue && queueData->queue->Replace(*this, heir);
}

void UITask::TransferTo(const UITaskRef& heir) {
    heir->onFinish.AddAll(onFinish);
    heir->onEndQueue.AddAll(onEndQueue);
    heir->SetNext(next);
    heir->queueData = queueData;
    if (queueData && queueData->running.get() == this) queueData->running = heir;
    state = UITaskState::finished;
    Forget();
}

void UITask::Forget() {
    onFinish.Clear();
    onEndQueue.Clear();
    SetNext(nullptr);
}
