#pragma once
#include "ui/tasks/UITask.h"

struct App;
struct FlyText;

// The town that is open.
struct TownScreen {
    virtual ~TownScreen() = default;
    virtual void OpenBuildingAvailablePopup(int /*buildingId*/) {}
    virtual void CreateAndStartFlyText(const FlyText&) {}
    virtual bool IsQuiet() const { return false; } // nothing is open, and nothing is about to open
    virtual void RecheckTasks() {}                 // checks again whether a feature has something to show
};

// Popups that src/app itself shows in town. An empty task means that there is nothing to show.
struct ShellTasks {
    virtual ~ShellTasks() = default;
    virtual UITaskRef GiftLink(App&) { return {}; }
    virtual UITaskRef UpdateReward(App&) { return {}; }
    virtual UITaskRef RateUs(App&) { return {}; }
    virtual UITaskRef PlayerReturn(App&) { return {}; }
};
