#pragma once
#include <memory>
#include "engine/Content.h"
#include "engine/Listeners.h"

// Waits for several things that report their end on their own:
//
//     loadPicture(joiner.Add());                       // calls what Add answers when it is done
//     joiner.OnComplete([this] { Show(); });
//
// Whenever the last one under way is done, all callbacks are called, also for a second time. They end with the joiner.
class AsyncJoiner {
public:
    std::function<void()> Add() {
        ++state->toWait;
        return [held = std::weak_ptr(state)] {
            auto state = held.lock();
            if (state && --state->toWait == 0) state->onComplete();
        };
    }
    void Add(const AnyLoading& handle) { handle.OnComplete(Add()); }        // done also when it fails
    void OnComplete(std::function<void()> onComplete) {                     // at once when there is nothing to wait for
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
