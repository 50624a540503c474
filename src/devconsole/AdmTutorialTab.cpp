#include "devconsole/AdmTutorialTab.h"
#include "commands/JumpPoints.h"
#include "commands/families/Adm.h"

void AdmTutorialTab::OnGuiTab() {
    GuiTutorialSteps();
    GuiTutorialFlags();
    Gui::Space(15);
    if (Gui::Button("Update town full and show comix if any", {.width = 300})) {
        hideAdm();
        updateTownFull();
    }
    GuiMatch3Lessons();
}

void AdmTutorialTab::GuiTutorialSteps() {
    Gui::Column column({.width = 400});
    Gui::Label("[Tutorial steps]");
    Gui::Space(5);
    Gui::Label("WARNING: Pressing one of these buttons will reset your player progress (level, buildings, regions, tutorials)");
    Gui::Space(5);
    for (const JumpPoint& point : JumpPoints::All()) {
        Gui::Row row;
        const bool isSelected = tutorialStepSelected == point.name;
        {
            Gui::Disabled grey(isSelected);
            if (Gui::Button(std::string(point.title))) tutorialStepSelected = point.name;
        }
        if (isSelected && Gui::Button("change player", {.width = 100})) ChangePlayer(std::string(point.name));
    }
}
void AdmTutorialTab::ChangePlayer(const std::string& jumpPoint) {
    const int townBefore = app.player().ActiveTownId();
    JumpPoints::Run(*app.game, *app.commands, *app.changes, jumpPoint);
    if (app.player().ActiveTownId() != townBefore) app.Get<AdmShell>().LoadTown(app);
    tutorialStepSelected.clear();
    hideAdm();
    updateTownFull();
}

void AdmTutorialTab::GuiTutorialFlags() {
    const PlayerTutorial& tutorial = app.player().tutorial;
    Gui::Space(10);
    Gui::Label("[Tutorial values]");
    houseComixShownField.RenderTextField(tutorial.houseComixShown, [this](const std::vector<int>& houses) {
        Run(AdmTutorialCommand{[=](Player&, PlayerTutorial& tutorial) { tutorial.houseComixShown = houses; }});
    });
    ToggleField("MaterialSearchOpenedBefore", tutorial.MaterialSearchOpenedBefore,
                [](Player&, PlayerTutorial& tutorial) { tutorial.MaterialSearchOpenedBefore ^= true; });
}
void AdmTutorialTab::ToggleField(const std::string& name, bool value, std::function<void(Player&, PlayerTutorial&)> action) {
    Gui::Row row;
    const bool isPending = toggledFields.contains(name);
    bool shown = value != isPending;
    if (Gui::Toggle(shown, name, {.width = 300})) isPending ? void(toggledFields.erase(name)) : void(toggledFields.insert(name));
    if (!isPending || !Gui::Button("apply", {.width = 50})) return;
    Run(AdmTutorialCommand{std::move(action)});
    toggledFields.erase(name);
}

void AdmTutorialTab::GuiMatch3Lessons() {
    Gui::Space(10);
    Gui::Label("Match3 Tutorials");
    auto& lessons = app.Get<AdmLessons>();
    for (auto& lessonId : lessons.Lessons()) {
        if (!Gui::Button(lessonId)) continue;
        lessons.AdmStartCustomLevelLesson(lessonId);
        hideAdm();
    }
}
