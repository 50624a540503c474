#pragma once
#include <string>
#include <vector>
#include "match3/board/LogicProcess.h"

class BoardHash;

// Runs the processes of a level. Some wait for their start frame, and parent processes wait until their children have ended.
class Match3ProcessManager {
public:
    explicit Match3ProcessManager(GameCore& core) : core(core) {}

    void StartLogicProcess(LogicProcessBase& process); // the process has started when this returns
    void StartLogicProcessWithDelay(LogicProcessBase& process, float delayTime);
    void UpdateLogic(); // call it once in each logic frame

    bool ProcessExists() const;                                         // something runs, waits to start or is still seen moving
    bool FieldIsStable(const LogicProcessBase* except = nullptr) const; // nothing else runs, falls or waits for a match check
    template<class Visitor> void EachRunning(Visitor&& visit) const {
        for (auto* process : running) visit(*process);
    }
    std::string Describe() const; // lists the processes, for debugging; the game doesn't call it
    void AddTo(BoardHash& hash) const;

private:
    struct Delayed {
        int startFrame;
        LogicProcessBase* process;
    };
    void StartChildProcesses(LogicProcessBase& parent);
    void CheckTimeToStartPendingProcess();
    void CheckTimeToEndRunningProcess();
    void CheckTimeToRunNextProcessesIfAllChildrenComplete();

    GameCore& core;
    std::vector<LogicProcessBase*> running, waitingForChildren;
    std::vector<Delayed> pending;
    int busyUntil = 0; // something is seen moving until this logic frame
};
