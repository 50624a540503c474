#pragma once
#include "devconsole/AdmTab.h"

class UITaskManager;

// Shows the real win screen with made-up results.
class WinScreenAdm {
public:
    WinScreenAdm(App& app, HideAdm hideAdm, UITaskManager& taskManager) : app(app), hideAdm(std::move(hideAdm)), taskManager(taskManager) {}
    void WinScreenButtons();

private:
    void RunWinScreen(int levelNum);
    App& app;
    const HideAdm hideAdm;
    UITaskManager& taskManager;
};
