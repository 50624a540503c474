#pragma once
#include "engine/Owner.h"
#include "foundation/Async.h"

// Waiting for those who don't write tasks. Whatever belongs to a screen waits on it instead: owner.Invoke(seconds, call).
namespace AsyncUtils {

Async<> Delay(float seconds);                           // of game time; done in a later frame in any case
Owner& GetBehavior();                                   // lives as long as the game, whatever scene is shown

}

namespace DelayUtils {

void CallOnNextFrame(std::function<void()> callback);   // when this frame has been drawn

}
