#pragma once
#include "engine/Clock.h"
#include "ui/screens/Templates.h"

// Says that what was tapped is on its way: a clover that turns over the screen, for as long as this lives. Short waits pass without it.
//
//     for (WaitSign sign; !isThere() && sign.Wait() < patience;) co_await NextFrame();
class WaitSign {
public:
    WaitSign() = default;
    WaitSign(const WaitSign&) = delete;
    ~WaitSign() {
        if (sign) sign->Destroy();
    }
    double Wait() {                                     // each frame; answers how many seconds it has been, on the player's own clock
        const double waited = Clock::RealTime() - begun;
        if (!sign && waited > unnoticed) sign = Templates::Load("WaitSign").Copy();
        return waited;
    }

private:
    static constexpr double unnoticed = 0.35;
    const double begun = Clock::RealTime();
    Ref<SceneObject> sign;
};
