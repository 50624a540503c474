#include "events/BundleEventCtl.h"
#include "events/BundleEventManager.h"
#include "ui/App.h"
#include "ui/Feature.h"

struct HarbourEvents : LiveEventsInfo {
    explicit HarbourEvents(App& app) : manager(app) {}
    BundleEventMetaMode GetBundleEventMetaMode() const override { return manager.GetBundleEventMetaMode(); }
    void StartMetaLoader() override { manager.StartMetaLoader(); }
    EventHub& AddHub(App& app, Component& screen, UITaskManager& taskManager, EventButtonsPane& left, EventButtonsPane& right, bool isWinScreen) override {
        auto& hub = screen.object->Add<BundleEventCtl>();
        hub.Init(app, taskManager, left, right, isWinScreen);
        return hub;
    }
    BundleEventManager manager;
};

Feature EventsFeature() {
    return {.addComponents = ComponentTypes::Add<BundleEventCtl>,
            .plugIn = [](App& app) { app.Plug<LiveEventsInfo>(std::make_shared<HarbourEvents>(app)); }};
}
