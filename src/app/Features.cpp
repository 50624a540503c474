#include "app/Features.h"
#include "app/BackKey.h"
#include "app/Game.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "app/Visits.h"
#include "engine/scene/ComponentFields.h"
#include "ui/Feature.h"
#include "ui/UiComponents.h"

// All features of the game. For each name here, the feature's folder defines a function such as LevelFeature().
#define FEATURES(feature)                                                                                                             \
    feature(Level) feature(Tutorial) feature(Town) feature(Rooms) feature(Shop) feature(Events) feature(Competitions) feature(Offers) \
        feature(Social) feature(Analytics) feature(DevConsole) feature(LevelEditor) feature(Expeditions)

#define DECLARE(name) Feature name##Feature();
FEATURES(DECLARE)

static const std::vector<Feature>& All() {
#define CALL(name) name##Feature(),
    static const std::vector<Feature> all{FEATURES(CALL)};
    return all;
}

void Features::AddComponents() {
    AddUiComponentTypes();
    ComponentTypes::Add<GameLoop, Visits, BackKey, AppLoadingScreen, AppStartGDPRScreen, AppStartScreen, AppUpdatePopup,
                        AppUpdateRewardPopup, AppRateUsPopup, PlayerReturnPopup, MessagePopup, WhichProgressPopup, CommonMessagePopup>();
    for (auto& feature : All()) feature.addComponents();
}
void Features::RegisterServices(App& app) {
    for (auto& feature : All()) feature.registerServices(app);
}
const std::function<void(SceneObject&, App&)>* Features::FindSample(const std::string& templatePath) {
    for (auto& feature : All())
        if (auto found = feature.samples.find(templatePath); found != feature.samples.end()) return &found->second;
    return nullptr;
}
