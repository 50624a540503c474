#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "town/RoomDecorBtn.h"
#include "town/TownScene.h"
#include "town/buildings/TutorialRepairHouses.h"
#include "town/scene/AssetSelector.h"
#include "town/scene/TownUnlockEffects.h"
#include "town/story/HouseComix.h"
#include "ui/Feature.h"
#include "ui/nls/TextId.h"

static void FillComix(SceneObject& copy, App&) {
    copy.Need<TutorialComix>().Init(TextId::comix_house05_stage2_step0, {}, true, ComixVeil::Black, {});
}

static std::function<void(SceneObject&, App&)> TellOf(int houseId) {
    return [houseId](SceneObject& copy, App& app) {
        auto& comix = copy.Need<HouseComix>();
        comix.SetApp(app);
        comix.Initialize(houseId);
    };
}

// Opens a town with its buttons, but without the popups and stories that it would otherwise start by itself.
static std::function<void(SceneObject&, App&)> Open(int townId) {
    return [townId](SceneObject&, App& app) {
        app.commands->ExecuteOrFail(SetActiveTownCommand{townId});
        TownMain& town = TownSceneHacks::FindTownMain();
        town.InitAndShow(app);
        town.StopTownActivity();
        town.moveOffScreenGroup->Show(true, false);
    };
}

Feature TownFeature() {
    return {
        .addComponents = ComponentTypes::Add<TownMain, RoomDecorBtn, AssetSelectorTemplate, AssetSelectorSprite, TownManager, TownRegion,
                                             TownBridge, TownBuildingAvailable, TownBuildingObject, TownPointOfInterestObject, LampLight,
                                             TownUnlockEffects, DragZoom2dCamera, BuildingAvailablePopup, BuildingBrokenPopup,
                                             BuildingBrokenMaterialSlot, BuildingLockedPopup, TutorialRepairHouses, TutorialComix,
                                             HouseComix, TutorialShade, TutorialShadeUIElement>,
        .samples = {{"Town", Open(TownInfos::firstTownId)},
                    {"Towns/Town2", Open(TownInfos::secondTownId)},
                    {"BuildingAvailablePopup",
                     [](SceneObject& copy, App& app) {
                         copy.Need<BuildingAvailablePopup>().Init(app, 1, app.levels->GetLevelStructure(12), nullptr);
                     }},
                    {"BuildingBrokenPopup", [](SceneObject& copy, App& app) { copy.Need<BuildingBrokenPopup>().Init(app, 4); }},
                    {"BuildingLockedPopup", [](SceneObject& copy, App& app) { copy.Need<BuildingLockedPopup>().Init(app, 4); }},
                    {"TutorialRepairHouses", [](SceneObject& copy, App&) { copy.Need<TutorialRepairHouses>().Init(); }},
                    {"TutorialGetStars", [](SceneObject& copy, App&) { copy.Need<TutorialRepairHouses>().Init(); }},
                    {"TutorialComix", FillComix},
                    {"TutorialComix_Beside", FillComix},
                    {"TutorialComix_Left_WithTrainBtn_Emily", FillComix},
                    {"TutorialComix_Right_VillageGirl", FillComix},
                    {std::string(HouseComix::useTemplate.path), TellOf(5)},
                    {std::string(HouseComix::briefing), TellOf(31)}},
        .registerServices = [](App& app) { app.Register(std::make_shared<SessionHints>()); }};
}
