#pragma once
#include "devconsole/WinScreenAdm.h"

// Opens screens outside their usual order, with sample contents. The general reward screens grant nothing, but gifts, such as the
// one for returning players, are granted as in the game.
class AdmPopupsTab : public AdmTab {
public:
    AdmPopupsTab(App& app, const HideAdm& hideAdm, UITaskManager& taskManager)
        : AdmTab(app, hideAdm),
          taskManager(taskManager),
          winScreenAdm(app, hideAdm, taskManager) {}
    std::string GetName() const override { return "Popups"; }
    void OnGuiTab() override;

private:
    using Make = std::function<UITaskRef()>;
    void Popup(const char* caption, Gui::Size size, const Make& make); // draws a button that opens a popup
    void Shell(const char* caption, float width, ShellPopup kind, const std::string& text = "");
    void GuiRewards();
    void GuiWheel();
    void CurtainUiButtons();
    UITaskManager& taskManager;
    WinScreenAdm winScreenAdm;
};
