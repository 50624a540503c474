#pragma once
#include "devconsole/WinScreenAdm.h"

// Opens screens out of their order, with sample contents. They grant nothing.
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
    void Popup(const char* caption, Gui::Size size, const Make& make);          // a button for it
    void Shell(const char* caption, float width, ShellPopup kind, const std::string& text = "");
    void GuiRewards();
    void GuiWheel();
    void CurtainUiButtons();
    UITaskManager& taskManager;
    WinScreenAdm winScreenAdm;
};
