#include "devconsole/AdmPopup.h"
#include "devconsole/Match3CheatUi.h"
#include "devconsole/Match3ReplayUI.h"
#include "devconsole/TownCheatPane.h"
#include "ui/Feature.h"
#include "ui/services/Developers.h"
#include "ui/tasks/UITaskManager.h"

void TownCheatPane::Init(App& app) {
    levelEditor->onClick.Add(this, [&app] { app.Get<AdmLevelEditor>().Open(app, nullptr, nullptr); });
    hide->onClick.Add(this, [this] { object->SetActive(false); });
    replay->object->SetActive(false);
}

struct Console : DevConsole {
    void Open(App& app, UITaskManager& taskManager, std::function<void()> updateTown, std::function<void()> updateTownFull) override {
        AdmPopup& popup = Templates::Create<AdmPopup>().Init(app, taskManager);
        if (updateTown) popup.updateTown.Add(std::move(updateTown));
        if (updateTownFull) popup.updateTownFull.Add(std::move(updateTownFull));
        taskManager.Enqueue(popup);
    }
    void AddCheatPane(App& app, Transform& town) override {
        if (app.Get<AdmModule>().IsAdm() && app.Get<AdmLevelEditor>().IsAvailable())
            Templates::Create<TownCheatPane>(Templates::Under(town)).Init(app);
    }
};

Feature DevConsoleFeature() {
    return {.addComponents = ComponentTypes::Add<AdmPopup, Match3CheatUi, Match3ReplayUI, Match3ReplaySlot, TownCheatPane>,
            .registerServices = [](App& app) { app.Register<DevConsole>(std::make_shared<Console>()); }};
}
