#pragma once
#include "engine/Listeners.h"
#include "engine/Task.h"

class GameCore;

// What services of the whole game wait for.
struct AppSignals {
    CompletionSource<> onPlayerInitializedTask;         // done once there has been a player
    Listeners<> onPlayerInitializedSignal;              // each time that one is loaded
    Listeners<GameCore&> onAppMainReady;                // a level has begun

    void PlayerInitializedInvoke() {
        onPlayerInitializedTask.Set();
        onPlayerInitializedSignal();
    }
};
