#pragma once
#include "match3/board/FrameManager.h"

class BoardViews;
class GameCore;

// Every change of the board is a process: it enters, lasts some frames, and leaves. After it run its children, side by side,
// and then its successor. A new one is a small class:
//
//     struct BreakWall_LogicProcess : LogicProcessTimedBase {
//         BreakWall_LogicProcess(GameCore& core, Wall& wall) : LogicProcessTimedBase(core, 0.33f), wall(wall) {}
//         void DoOnEnter() override { … }                  // the board changes here, inside the caller
//         void DoOnExit() override { … }                   // 11 frames later
//         void Show(BoardViews& views) const override { views.Tell({…}); }
//         Wall& wall;
//     };
//     core.Start<BreakWall_LogicProcess>(wall);
//
// Processes belong to their level (LevelMemory): links may form circles.
class LogicProcessBase {
public:
    explicit LogicProcessBase(GameCore& core) : core(core) {}
    LogicProcessBase(const LogicProcessBase&) = delete;

    LogicProcessBase* NextProcess = nullptr;

    virtual bool CheckIsCompleteSelf() = 0;
    virtual bool CheckPreconditions() { return true; }      // no: it is skipped, and its children or successor come at once
    virtual void DoOnEnter() {}
    virtual void OnEnter() { DoOnEnter(); }
    virtual void DoOnExit() {}

    // What the player sees of it, told right after it has entered, if anybody draws. The board never waits for drawing.
    virtual void Show(BoardViews&) const {}
    // How long the board counts as moving because of what is seen; asked whether anybody draws or not.
    virtual int BusyFrames() const { return 0; }
    virtual int EndFrame() const { return 0; }              // of one that runs for a time

    void AddChildProcess(LogicProcessBase& child);
    bool HasChildren() const { return firstChild != nullptr; }
    void EnqueueAsNextSerialAfterThis(LogicProcessBase& process);   // with its whole chain, before this one's successor
    void EnqueueSerialProcessToTheEnd(LogicProcessBase& process) { FindLastNextProcess().NextProcess = &process; }
    LogicProcessBase& FindLastNextProcess();
    bool AllChildrenComplete() const;                       // not their successors

protected:
    friend class Match3ProcessManager;
    GameCore& core;
    LogicProcessBase *firstChild = nullptr, *lastChild = nullptr, *nextSibling = nullptr;
    bool isCompleteSelf = false;
};

class LogicProcessTimedBase : public LogicProcessBase {
public:
    explicit LogicProcessTimedBase(GameCore& core) : LogicProcessBase(core) {}          // SetTimer in its entry step
    LogicProcessTimedBase(GameCore& core, float duration) : LogicProcessBase(core) { SetTimer(duration); }

    bool CheckIsCompleteSelf() override;
    void OnEnter() override;
    int EndFrame() const override { return endFrame; }

protected:
    void SetTimer(float duration) { SetTimerFrames(FrameManager::TimeToFrames(duration)); }     // once
    void SetTimerFrames(int frames);
    int DurationFrames() const { return duration; }

private:
    int duration = -1, endFrame = 0;
};

// Ends at the first look after its entry.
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
