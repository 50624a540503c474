#pragma once
#include "devconsole/AdmTab.h"

class UITaskManager;

// Services outside the game.
class AdmIntegrationsTab : public AdmTab {
public:
    AdmIntegrationsTab(App& app, const HideAdm& hideAdm, UITaskManager& taskManager);
    std::string GetName() const override { return "Integrations"; }
    void OnGuiTab() override;

private:
    struct Section {
        const char* title;
        AdmSection body;                                // none: the service isn't registered
        bool isOpen = false;
    };
    void GuiSection(Section& section);
    std::vector<Section> sections;
};
