#pragma once
#include <memory>
#include "engine/Listeners.h"
#include "engine/files/Content.h"

// Waits for several operations that each report their own end:
//
//     loadPicture(joiner.Add());                       // when it is done, it calls the function that Add returned
//     joiner.OnComplete([this] { Show(); });
//
// The callbacks are called whenever the last pending operation is done, possibly several times, until the joiner is destroyed.
class AsyncJoiner {
public:
    std::function<void()> Add() {
        ++state->toWait;
        return [held = std::weak_ptr(state)] {
            auto state = held.lock();
            if (state && --state->toWait == 0) state->onComplete();
        };
    }
    void Add(const AnyLoading& handle) { handle.OnComplete(Add()); } // a failed load counts as done, too
    void OnComplete(std::function<void()> onComplete) {              // called immediately if nothing is pending
        if (!onComplete) return;
        if (state->toWait == 0) onComplete();
        else state->onComplete.Add(std::move(onComplete));
    }

private:
    struct State {
        int toWait = 0;
        Listeners<> onComplete;
    };
    std::shared_ptr<State> state = std::make_shared<State>();
};
