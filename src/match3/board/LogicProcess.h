#pragma once
#include "match3/board/FrameManager.h"

class BoardViews;
class GameCore;

// Every change of the board is a process: it starts, lasts some frames, and ends. Then its children run in parallel, and after them
// its successor. A new process is a small class:
//
//     struct BreakWall_LogicProcess : LogicProcessTimedBase {
//         BreakWall_LogicProcess(GameCore& core, Wall& wall) : LogicProcessTimedBase(core, 0.33f), wall(wall) {}
//         void DoOnEnter() override { … }                  // the board changes here, before core.Start() returns
//         void DoOnExit() override { … }                   // 11 frames later
//         void Show(BoardViews& views) const override { views.Show({…}); }
//         Wall& wall;
//     };
//     core.Start<BreakWall_LogicProcess>(wall);
//
// Processes belong to their level (LevelMemory), so they can refer to each other in cycles.
class LogicProcessBase {
public:
    explicit LogicProcessBase(GameCore& core) : core(core) {}
    LogicProcessBase(const LogicProcessBase&) = delete;

    LogicProcessBase* NextProcess = nullptr;

    virtual bool CheckIsCompleteSelf() = 0;
    // If this returns false, the process is skipped: its children start immediately, or its successor if it has no children.
    virtual bool CheckPreconditions() { return true; }
    virtual void DoOnEnter() {}
    virtual void OnEnter() { DoOnEnter(); }
    virtual void DoOnExit() {}

    // Shows the process to the player. It is called right after the start, if the board is drawn at all. The board never waits
    // for drawing.
    virtual void Show(BoardViews&) const {}
    // How many frames the board counts as moving because the player still sees something move. Used even if the board isn't drawn.
    virtual int BusyFrames() const { return 0; }
    virtual int EndFrame() const { return 0; } // frame in which a timed process ends

    void AddChildProcess(LogicProcessBase& child);
    bool HasChildren() const { return firstChild != nullptr; }
    void EnqueueAsNextSerialAfterThis(LogicProcessBase& process); // inserts it with its whole chain before the current successor
    void EnqueueSerialProcessToTheEnd(LogicProcessBase& process) { FindLastNextProcess().NextProcess = &process; }
    LogicProcessBase& FindLastNextProcess();
    bool AllChildrenComplete() const; // not including their successors

protected:
    friend class Match3ProcessManager;
    GameCore& core;
    LogicProcessBase *firstChild = nullptr, *lastChild = nullptr, *nextSibling = nullptr;
    bool isCompleteSelf = false;
};

class LogicProcessTimedBase : public LogicProcessBase {
public:
    explicit LogicProcessTimedBase(GameCore& core) : LogicProcessBase(core) {} // call SetTimer in DoOnEnter
    LogicProcessTimedBase(GameCore& core, float duration) : LogicProcessBase(core) { SetTimer(duration); }

    bool CheckIsCompleteSelf() override;
    void OnEnter() override;
    int EndFrame() const override { return endFrame; }

protected:
    void SetTimer(float duration) { SetTimerFrames(FrameManager::TimeToFrames(duration)); } // a second call throws
    void SetTimerFrames(int frames);
    int DurationFrames() const { return duration; }

private:
    int duration = -1, endFrame = 0;
};

// Lasts 0 frames: it ends the next time that the running processes are checked.
class ImmidiateProcessBase : public LogicProcessTimedBase {
public:
    explicit ImmidiateProcessBase(GameCore& core) : LogicProcessTimedBase(core) { SetTimerFrames(0); }
};

class LogicProcessConditionBase : public LogicProcessBase {
public:
    using LogicProcessBase::LogicProcessBase;
    virtual bool IsComplete() = 0;
    bool CheckIsCompleteSelf() override { return isCompleteSelf = IsComplete(); }
};
