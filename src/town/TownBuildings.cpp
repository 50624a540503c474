#include "commands/core/CommandsModule.h"
#include "commands/core/PlayerChanges.h"
#include "commands/families/Bonuses.h"
#include "commands/families/TownCommands.h"
#include "town/TownMain.h"
#include "town/buildings/TutorialRepairHouses.h"
#include "ui/App.h"
#include "ui/nls/TextIdFn.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/Shop.h"

// The popups that a tap on a house opens, and the restoration of a house.

UITaskRef TownMain::OnLockedBuildingTask(int buildingId) {
    auto& popup = Templates::Create<BuildingLockedPopup>().Init(*app, buildingId);
    popup.onGoToBroken.Add(this, [this] {
        if (auto* broken = app->player().buildings.GetFirstBroken(app->player().ActiveTownId()))
            townManager->CameraAndArrowToBuilding(broken->id);
    });
    return popup;
}

UITaskRef TownMain::OnBrokenBuildingTask(int buildingId) {
    auto& popup = Templates::Create<BuildingBrokenPopup>().Init(*app, buildingId);
    popup.onSearchMaterial.Add(this, [this](ItemId material) { townManager->SearchMaterial(material); });
    popup.onRestore.Add(this, [this](int id) { RestoreBuilding(id); });
    popup.onInfo.Add(this, [&popup] { popup.GoIn(Templates::Create<TutorialRepairHouses>().Init()); });
    return popup;
}

// If an unfinished lesson is assigned to any house, it is played first, whichever house was tapped.
UITaskRef TownMain::OnAvailableBuildingTask(int buildingId) {
    app->commands->CheckAndExecute(AssignLevelToBuildingCommand{buildingId});
    if (app->game->Lives().IsZeroLives())
        if (CommonPopup* noLives = app->Get<LivesPopups>().CreateNoLives(*app)) return noLives;
    const int levelNum = app->player().buildings.GetLevelForBuilding(buildingId, app->player().levels, [this](int num) {
        const auto level = app->levels->GetLevelStructure(num);
        return app->levels->HasLesson(num) ? LevelHardnessType::TUTOR : level ? level->HardnessType : LevelHardnessType::NORMAL;
    });
    auto level = app->levels->GetLevelStructure(levelNum);
    if (!level) return nullptr; // there are no more levels
    const auto panels = eventHub->GetExtraLeftPanelCandidates();
    auto& popup =
        Templates::Create<BuildingAvailablePopup>().Init(*app, buildingId, std::move(level), panels.empty() ? nullptr : panels[0]);
    // Stops the town while the popup is still open. Otherwise the town could start its next story once the popup has closed.
    popup.onPlay.Add(this, [this] {
        StopTownActivity();
        ShowUI(false);
        eventHub->Disable();
    });
    return popup;
}

// Saves the restored house and its rewards before the animations start, so nothing is lost if the game is closed during them.
void TownMain::RestoreBuilding(int buildingId) {
    RestoreBuildingCommand restore{buildingId};
    const std::vector<Reward> rewards = BlueBoxRewardsScreen::GetBuildingRepairRewards(*app);
    app->changes->InOneSave([&] {
        app->commands->ExecuteOrFail(restore);
        app->commands->ExecuteOrFail(TransferRewardsCommand(rewards, StatRewardType::restoreBuilding, buildingId));
    });

    UITaskRef first = townManager->CameraToBuildingTask(buildingId, false, true);
    UITaskTools::AndThen(first, townManager->AnimateBuildingRestoration(buildingId, restore.isBuildingAvailableNow));
    // Shows that the next house can be restored now.
    UITaskTools::AndThen(first, SimpleUITask::New([this](SimpleUITask::Finished finished) {
                             trainBtn->object->SetActive(IsTravelingAvailable());
                             townManager->UpdateBuildingStates(std::move(finished));
                         }));
    UITaskTools::AndThen(first, comix->ShowBuildingComixTask(buildingId, 0, 0));
    UITaskTools::AndThenNullableFn(first, [this, rewards, buildingId]() -> UITaskRef {
        return Templates::Create<BlueBoxRewardsScreen>()
            .Init(*app, rewards, {}, {})
            .For(TextIdFn::GetBuildingTitle(*app->model->buildings.GetMetaById(buildingId)));
    });
    UITaskTools::AndThen(first, comix->ShowBuildingComixTask(buildingId, 1, TownComix::toTheEnd));
    UITaskTools::AndThenNullableFn(first, [this] { return MaybeShowComixTask(); });
    taskManager.Enqueue(first);
}
