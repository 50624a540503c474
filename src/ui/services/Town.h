#pragma once
#include "ui/tasks/UITask.h"

struct App;
struct FlyText;

// The town that is open.
struct TownScreen {
    virtual ~TownScreen() = default;
    virtual void OpenBuildingAvailablePopup(int /*buildingId*/) {}
    virtual void CreateAndStartFlyText(const FlyText&) {}
    virtual bool IsQuiet() const { return false; }      // nothing is open, and nothing is about to open
    virtual void LookAgain() {}                         // somebody who had nothing to show has something now
};

// What the game itself shows in town. A task that is empty has nothing to show.
struct ShellTasks {
    virtual ~ShellTasks() = default;
    virtual UITaskRef GiftLink(App&) { return {}; }
    virtual UITaskRef UpdateReward(App&) { return {}; }
    virtual UITaskRef RateUs(App&) { return {}; }
    virtual UITaskRef PlayerReturn(App&) { return {}; }
};
