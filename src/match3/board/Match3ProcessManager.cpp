#include "match3/board/Match3ProcessManager.h"
#include <typeinfo>
#include "engine/EngineLog.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"

void Match3ProcessManager::StartLogicProcess(LogicProcessBase& first) {
    LogicProcessBase* process = &first;
    while (!process->CheckPreconditions()) {
        process->isCompleteSelf = true; // so that processes that wait for it continue
        if (process->HasChildren()) {
            StartChildProcesses(*process);
            return;
        }
        process = process->NextProcess;
        if (!process) return;
    }
    running.push_back(process);
    process->OnEnter();
    if (int busy = process->BusyFrames()) busyUntil = std::max(busyUntil, core.Frame() + busy);
    if (core.Context.views) {
        try {
            process->Show(*core.Context.views);
        } catch (...) {
            EngineLog::Error("BoardViews", std::current_exception());
        }
    }
}

void Match3ProcessManager::StartChildProcesses(LogicProcessBase& parent) {
    waitingForChildren.push_back(&parent);
    for (auto* child = parent.firstChild; child; child = child->nextSibling) StartLogicProcess(*child);
}

void Match3ProcessManager::StartLogicProcessWithDelay(LogicProcessBase& process, float delayTime) {
    pending.push_back({FrameManager::TimeToFrames(delayTime) + core.Frame(), &process});
}

void Match3ProcessManager::UpdateLogic() {
    CheckTimeToStartPendingProcess();
    CheckTimeToEndRunningProcess();
    CheckTimeToRunNextProcessesIfAllChildrenComplete();
}

// The next three functions go through their lists backwards, so that they leave out processes that are added in the meantime.
void Match3ProcessManager::CheckTimeToStartPendingProcess() {
    for (auto i = static_cast<ptrdiff_t>(pending.size()) - 1; i >= 0; --i) {
        Delayed due = pending[static_cast<size_t>(i)];
        if (core.Frame() < due.startFrame) continue;
        StartLogicProcess(*due.process);
        pending.erase(pending.begin() + i);
    }
}
void Match3ProcessManager::CheckTimeToEndRunningProcess() {
    for (auto i = static_cast<ptrdiff_t>(running.size()) - 1; i >= 0; --i) {
        LogicProcessBase* process = running[static_cast<size_t>(i)];
        if (!process->CheckIsCompleteSelf()) continue;
        process->DoOnExit();
        running.erase(running.begin() + i);
        if (process->HasChildren()) StartChildProcesses(*process);
        else if (process->NextProcess) StartLogicProcess(*process->NextProcess);
    }
}
void Match3ProcessManager::CheckTimeToRunNextProcessesIfAllChildrenComplete() {
    for (auto i = static_cast<ptrdiff_t>(waitingForChildren.size()) - 1; i >= 0; --i) {
        LogicProcessBase* parent = waitingForChildren[static_cast<size_t>(i)];
        if (!parent->AllChildrenComplete()) continue;
        waitingForChildren.erase(waitingForChildren.begin() + i);
        if (parent->NextProcess) StartLogicProcess(*parent->NextProcess);
    }
}

bool Match3ProcessManager::ProcessExists() const { return !running.empty() || !pending.empty() || core.Frame() < busyUntil; }

bool Match3ProcessManager::FieldIsStable(const LogicProcessBase* except) const {
    bool nobodyRuns = running.empty() || (running.size() == 1 && running[0] == except);
    return nobodyRuns && pending.empty() && core.Frame() >= busyUntil && !core.FallManager.FallFlag &&
           !core.MatchManager.IsCheckRequested();
}

std::string Match3ProcessManager::Describe() const {
    std::string text = "Logic Processes: " + std::to_string(running.size());
    for (auto* process : running) text += std::string("\n>>>: ") + typeid(*process).name();
    text += "\nComplete Processes With Children Running: " + std::to_string(waitingForChildren.size());
    for (auto* process : waitingForChildren) text += std::string("\n>>>: ") + typeid(*process).name();
    return text;
}

void Match3ProcessManager::AddTo(BoardHash& hash) const {
    auto add = [&](const LogicProcessBase& process) { hash.Add(std::string_view(typeid(process).name())), hash.Add(process.EndFrame()); };
    for (auto* process : running) add(*process);
    for (auto& due : pending) {
        hash.Add(due.startFrame);
        add(*due.process);
    }
    for (auto* process : waitingForChildren) add(*process);
    hash.Add(std::max(busyUntil - core.Frame(), 0));
}
