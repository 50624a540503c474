#pragma once
#include "engine/Clock.h"
#include "ui/screens/Templates.h"

// Shows that something is loading: a clover that turns in front of the screen, for as long as this object exists. Short waits don't
// show it.
//
//     for (WaitSign sign; !isThere() && sign.Wait() < patience;) co_await NextFrame();
class WaitSign {
public:
    WaitSign() = default;
    WaitSign(const WaitSign&) = delete;
    ~WaitSign() {
        if (sign) sign->Destroy();
    }
    double Wait() { // call it every frame; returns how many seconds have passed, in real time
        const double waited = Clock::RealTime() - begun;
        if (!sign && waited > unnoticed) sign = Templates::Load("WaitSign").Copy();
        return waited;
    }

private:
    static constexpr double unnoticed = 0.35;
    const double begun = Clock::RealTime();
    Ref<SceneObject> sign;
};
