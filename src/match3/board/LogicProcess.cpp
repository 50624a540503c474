#include "match3/board/LogicProcess.h"
#include <typeinfo>
#include "engine/Errors.h"
#include "match3/board/GameCore.h"

void LogicProcessBase::AddChildProcess(LogicProcessBase& child) {
    (lastChild ? lastChild->nextSibling : firstChild) = &child;
    lastChild = &child;
}
LogicProcessBase& LogicProcessBase::FindLastNextProcess() {
    LogicProcessBase* last = this;
    while (last->NextProcess) last = last->NextProcess;
    return *last;
}
void LogicProcessBase::EnqueueAsNextSerialAfterThis(LogicProcessBase& process) {
    if (NextProcess) process.FindLastNextProcess().NextProcess = NextProcess;
    NextProcess = &process;
}
bool LogicProcessBase::AllChildrenComplete() const {
    for (auto* child = firstChild; child; child = child->nextSibling)
        if (!child->isCompleteSelf || !child->AllChildrenComplete()) return false;
    return true;
}

void LogicProcessTimedBase::SetTimerFrames(int frames) {
    if (duration >= 0) throw InvalidOperationError(std::string("Multiple creation of ProcessTimer! in ") + typeid(*this).name());
    duration = frames;
}
void LogicProcessTimedBase::OnEnter() {
    DoOnEnter();
    endFrame = core.Frame() + std::max(duration, 0);
}
bool LogicProcessTimedBase::CheckIsCompleteSelf() { return isCompleteSelf = core.Frame() >= endFrame; }
