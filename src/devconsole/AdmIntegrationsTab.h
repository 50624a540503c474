#pragma once
#include "devconsole/AdmTab.h"

class UITaskManager;

// The console's tab for services outside the game: offers, ads, crash reports.
class AdmIntegrationsTab : public AdmTab {
public:
    AdmIntegrationsTab(App& app, const HideAdm& hideAdm, UITaskManager& taskManager);
    std::string GetName() const override { return "Integrations"; }
    void OnGuiTab() override;

private:
    struct Section {
        const char* title;
        AdmSection body; // empty if the service isn't registered
        bool isOpen = false;
    };
    void GuiSection(Section& section);
    std::vector<Section> sections;
};
