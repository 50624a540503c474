#pragma once
#include <set>
#include "devconsole/AdmTab.h"
#include "engine/Listeners.h"

// The console's tab that takes the player to any point of the towns' story, and starts lessons.
class AdmTutorialTab : public AdmTab {
public:
    using AdmTab::AdmTab;
    std::string GetName() const override { return "Tutorial"; }
    void OnGuiTab() override;
    Listeners<> updateTownFull;

private:
    void GuiTutorialSteps();
    void ChangePlayer(const std::string& jumpPoint);
    void GuiTutorialFlags();
    void GuiMatch3Lessons();
    void ToggleField(const std::string& name, bool value, std::function<void(Player&, PlayerTutorial&)> action);

    IntArrayField houseComixShownField{"House comix shown:"};
    std::string tutorialStepSelected;    // applied by the button "change player"
    std::set<std::string> toggledFields; // names of the flags that were changed, but not applied yet
};
