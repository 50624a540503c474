#include "town/TownMain.h"
#include "commands/families/Town.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"

BuildingAvailablePopup& BuildingAvailablePopup::Init(App& newApp, int buildingId) {
    Fill(newApp, buildingId, nullptr);
    return *this;
}

void TownMain::Init(App& newApp) {
    app = &newApp;
    if (NLS::CurrentLang() == Lang::ru) logo->sprite = Sprite::Find("logo-ru");
    livesPane->Init(*app);
    coinsPane->Init(*app, app->shopIsOpen);
    constexpr int building = TownInfos::firstBuildingId;
    app->commands->CheckAndExecute(AssignLevelToBuildingCommand{building});
    const PlayerBuilding state = app->player().buildings.GetById(building);
    playBtn->object->SetActive(app->levels->GetLevelStructure(state.levelNum) != nullptr);
    playBtn->onClick.Add(this, [this] { OpenBuildingAvailablePopup(building); });
    LocalizedText::Of(*levelTxt).Initialize(UILocalizedTextData::WithReplaceConst(TextId::start_match3_level_number.Key(), "{1}", std::to_string(state.levelsPassed + 1)));
}

bool TownMain::OpenBuildingAvailablePopup(int buildingId) {
    app->commands->CheckAndExecute(AssignLevelToBuildingCommand{buildingId});
    if (!app->levels->GetLevelStructure(app->player().buildings.GetLevelNum(buildingId))) return false;
    taskManager.Enqueue(Templates::Create<BuildingAvailablePopup>().Init(*app, buildingId));
    return true;
}
