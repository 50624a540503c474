#include "ui/tasks/UITaskManager.h"

UITaskManager::UITaskManager(const Component& screen) : queueData(std::make_shared<UITaskQueueData>(UITaskQueueData{this, &screen, {}})) {}

UITaskManager::~UITaskManager() {
    queueData->queue = nullptr;
    if (queueData->running) tasks.push_front(queueData->running->Next());
    for (auto& first : tasks)
        for (UITaskRef task = first; task; task = task->Next()) task->Discard();
    queueData->running = nullptr;
}

UITaskRef UITaskManager::Enqueue(UITaskRef task) {
    if (!task) throw NullReferenceError("Enqueue needs a task; EnqueueNullable also accepts an empty one");
    task->queueData = queueData;
    tasks.push_back(task);
    if (!queueData->IsOver()) TryStartTask(false);
    return task;
}

bool UITaskManager::TryStartTask(bool recursiveRun, const UITaskRef& finished) {
    while (!tasks.empty() && !tasks.front()) tasks.pop_front();
    if (busy || tasks.empty()) return false;
    busy = true;
    active = std::move(tasks.front());
    tasks.pop_front();
    const UITaskRef starting = queueData->running = active;
    if (recursiveRun) onSwitchTask.InvokeAll("UITaskManager", finished, starting);
    else onStartQueue.InvokeAll("UITaskManager", starting);
    if (!starting) { // a listener has destroyed the task
        EndActive();
        return true;
    }
    starting->onEndQueue.Add([queueData = queueData] {
        if (!queueData->IsOver()) queueData->queue->EndActive();
    });
    starting->StartTask();
    return true;
}

void UITaskManager::EndActive() {
    const UITaskRef finished = std::exchange(active, {});
    queueData->running = nullptr;
    busy = false;
    auto keep = queueData;
    bool started = false;
    try {
        started = TryStartTask(true, finished);
    } catch (...) {
        EngineLog::Error("UITaskManager", std::current_exception());
        // If a task can't start, StartTask finishes it before throwing. Finishing it has already started the next task in the
        // queue, or called onEndQueue.
        started = true;
    }
    if (!started && !keep->IsOver()) onEndQueue.InvokeAll("UITaskManager", finished);
}

bool UITaskManager::Replace(const UITask& leaving, const UITaskRef& heir) {
    for (auto place = tasks.begin(); place != tasks.end(); ++place) {
        if (place->get() != &leaving) continue;
        if (heir) {
            heir->queueData = queueData;
            *place = heir;
        } else {
            tasks.erase(place);
        }
        return true;
    }
    return false;
}
