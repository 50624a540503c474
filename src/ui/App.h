#pragma once
#include "foundation/DateTime.h"
#include "foundation/Platform.h"
#include "player/PlayerProxy.h"

class CommonPopup;
struct BundleEventMeta;
struct FlyHub;
struct App;

// What screens of this folder ask of features that stand above it. src/app answers; tests answer as they need.
struct LiveEventsInfo {
    virtual ~LiveEventsInfo() = default;
    virtual const BundleEventMeta* GetBundleEventMeta(int /*id*/) const { return nullptr; }
    virtual bool IsHappyTimesActive(DateTime /*now*/) const { return false; }
};
struct LivesPopups {                                    // filled and ready for the queue
    virtual ~LivesPopups() = default;
    virtual CommonPopup& CreateMaxLives(App& app) = 0;
    virtual CommonPopup& CreateNoLives(App& app) = 0;
    virtual CommonPopup& CreateCommonLives(App& app) = 0;
};

// What every screen may ask for, handed on from screen to screen. src/app makes the one there is; tests make their own.
struct App {
    PlayerProxy& playerProxy;
    const Platform& platform;
    FlyHub& flyHub;
    LiveEventsInfo& liveEvents;
    LivesPopups* livesPopups = nullptr;

    const Player& player() const { return playerProxy.Get(); }
};
