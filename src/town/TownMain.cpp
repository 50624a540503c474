#include "town/TownMain.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Town.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CurtainUI.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"
#include "ui/services/Shop.h"
#include "ui/widgets/TownBtn.h"

BuildingAvailablePopup& BuildingAvailablePopup::Init(App& newApp, int buildingId) {
    Fill(newApp, buildingId, nullptr);
    return *this;
}

void TownMain::InitAndShow(App& newApp, const TownOpenConfig& config) {
    app = &newApp;
    offersLevel = config.lastLevelStats && config.lastLevelStats->gameResultState == Match3GameResult::PlayerWin;
    auto pane = [this](const char* name) -> EventButtonsPane& { return object->Find(name)->Need<EventButtonsPane>(); };
    hub = app->Get<LiveEventsInfo>().AddHub(*app, *this, taskManager, pane("eventLeftButtonsPane"), pane("eventRightButtonsPane"), false);
    if (NLS::CurrentLang() == Lang::ru) logo->sprite = ResourcesHelper::LoadSprite("logo-ru");
    livesPane->Init(*app);
    livesPane->onClick.Add(this, [this] {
        if (!taskManager.IsBusy()) taskManager.Enqueue(livesPane->InitTemplateOnClick());
    });
    coinsPane->Init(*app, app->Get<Shop>().HasBank());
    coinsPane->onClick.Add(this, [this] {
        if (!taskManager.IsBusy()) taskManager.EnqueueNullable(app->Get<Shop>().MaybeOpenBank(*app, coinsPane.get()));
    });
    playBtn->onClick.Add(this, [this] {
        if (!taskManager.IsBusy()) OpenBuildingAvailablePopup(TownInfos::firstBuildingId);     // a popup that still opens or closes lets taps through
    });
    admBtn->object->SetActive(app->Get<AdmModule>().IsAdm());
    admBtn->onClick.Add(this, [this] { app->Get<DevConsole>().Open(*app, taskManager, [this] { ShowNextLevel(); }, [this] { ShowNextLevel(); }); });
    app->Get<DevConsole>().AddCheatPane(*app, *transform);
    ShowNextLevel();
}
void TownMain::ShowNextLevel() {
    constexpr int building = TownInfos::firstBuildingId;
    app->commands->CheckAndExecute(AssignLevelToBuildingCommand{building});
    const PlayerBuilding state = app->player().buildings.GetById(building);
    playBtn->object->SetActive(app->levels->GetLevelStructure(state.levelNum) != nullptr);
    LocalizedText::Of(*levelTxt).Initialize(UILocalizedTextData::WithReplaceConst(TextId::start_match3_level_number.Key(), "{1}", std::to_string(state.levelsPassed + 1)));
}

// Nothing opens by itself behind a curtain.
void TownMain::OnUpdate() {
    if (!opensByItself || !hub || taskManager.IsBusy() || UiManager::GetUI<CurtainUI>()) return;
    if (UITaskRef popup = hub->MaybeShowNextPopupTask()) {
        taskManager.Enqueue(popup);
        return;
    }
    opensByItself = false;
    if (offersLevel) OpenBuildingAvailablePopup(TownInfos::firstBuildingId);
}

bool TownMain::OpenBuildingAvailablePopup(int buildingId) {
    app->commands->CheckAndExecute(AssignLevelToBuildingCommand{buildingId});
    if (app->game->Lives().IsZeroLives())
        if (CommonPopup* refill = app->Get<LivesPopups>().CreateNoLives(*app)) return taskManager.Enqueue(*refill), true;
    if (!app->levels->GetLevelStructure(app->player().buildings.GetLevelNum(buildingId))) return false;
    auto& popup = Templates::Create<BuildingAvailablePopup>().Init(*app, buildingId);
    if (popup.tutor->object->IsActive()) {              // she speaks from there: nobody is in two places
        mila->SetActive(false);
        popup.onFinish.Add(this, [this] { mila->SetActive(true); });
    }
    taskManager.Enqueue(popup);
    return true;
}
