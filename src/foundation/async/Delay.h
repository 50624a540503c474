#pragma once
#include "engine/Owner.h"
#include "foundation/async/Async.h"

// Delays for code that isn't written as tasks. Code that belongs to a screen should use owner.Invoke(seconds, call) instead.
namespace AsyncUtils {

Async<> Delay(float seconds); // waits in game time; completes in a later frame even after 0 seconds
Owner& GetBehavior();         // exists as long as the game, whatever scene is shown

}

namespace DelayUtils {

void CallOnNextFrame(std::function<void()> callback); // calls `callback` after this frame has been drawn

}
