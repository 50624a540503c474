#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/core/PlayerChanges.h"
#include "match3/board/GameStatistics.h"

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

struct LevelSource {                                    // the campaign
    virtual ~LevelSource() = default;
    virtual std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) = 0;     // null when there is none of that number
};
struct GameFlow {                                       // from one big screen to the next, behind the curtain
    virtual ~GameFlow() = default;
    virtual void PlayLevel(StartLevel start) = 0;
    virtual void GoToTown(std::shared_ptr<const GameStatistics> lastLevel) = 0;            // null: from no level
    virtual void StoreWonLevel() = 0;                   // the level, its attempt, its life, what it opens
    virtual void OnWinScreenClosed() = 0;
};

// What every screen may ask for, handed on from screen to screen. src/app makes the one there is; tests make their own.
struct App {
    PlayerProxy& playerProxy;
    const Platform& platform;
    FlyHub& flyHub;
    LiveEventsInfo& liveEvents;
    LivesPopups* livesPopups = nullptr;

    // What follows is set for every screen but the small counters, which do without.
    const GameDataModel* model = nullptr;
    CommandContext* game = nullptr;
    PlayerChanges* changes = nullptr;
    CommandsModule* commands = nullptr;
    CommandsOldModule* commandsOld = nullptr;
    LevelSource* levels = nullptr;
    GameFlow* flow = nullptr;
    bool shopIsOpen = false;                            // plus badges, offers, whatever leads to the shop or the bank

    const Player& player() const { return playerProxy.Get(); }
};
