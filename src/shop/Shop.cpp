#include "engine/Files.h"
#include "engine/Resources.h"
#include "foundation/GameSettings.h"
#include "shop/PayController.h"
#include "shop/PayTracking.h"
#include "shop/ScriptedStore.h"
#include "ui/App.h"
#include "ui/Feature.h"

// "none", "scripted", or a script of one's own.
static std::unique_ptr<PayService> MakePayService() {
    const std::string& store = GameSettings::Get().store;
    if (store.empty() || store == "none") return std::make_unique<StubPayService>();
    const bool isOurs = store == "scripted";
    const auto text = isOurs ? Resources::LoadText("store.json") : Files::ReadOrFail(store);
    if (!text) throw IoError("store.json is missing among the game's content");
    return std::make_unique<EnginePayService>(std::make_unique<ScriptedStore>(StoreScript::Read(*text, isOurs ? "store.json" : store)));
}

Feature ShopFeature() {
    return {.plugIn = [](App& app) {
        app.Plug<PayController>(std::make_shared<PayControllerImpl>(app, MakePayService()));
        app.Plug(std::make_shared<PayTrackingService>(app));
    }};
}
