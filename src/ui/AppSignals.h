#pragma once
#include "engine/Listeners.h"
#include "engine/Task.h"

class GameCore;

// Events of the whole game that services wait for.
struct AppSignals {
    CompletionSource<> onPlayerInitializedTask; // completes when the first player has been loaded
    Listeners<> onPlayerInitializedSignal;      // raised each time a player has been loaded
    Listeners<GameCore&> onAppMainReady;        // raised when a level has begun

    void PlayerInitializedInvoke() {
        onPlayerInitializedTask.Set();
        onPlayerInitializedSignal();
    }
};
