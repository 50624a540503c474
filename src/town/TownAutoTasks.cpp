#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "engine/Device.h"
#include "foundation/CollectionUtils.h"
#include "match3/board/GameStatistics.h"
#include "player/rewards/WinRewards.h"
#include "town/TownMain.h"
#include "town/story/TutorialStory.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CurtainUI.h"
#include "ui/services/Offers.h"
#include "ui/services/People.h"
#include "ui/services/Shop.h"
#include "ui/tooltips/FlexibleTooltip.h"

static const Log logger = Log::create("TownAutoTasks");

// Something that can open by itself in the town. The tasks are asked in the order of the list. The first one that has something
// to show is shown. Then all tasks are asked again, until none of them has anything left to show. After a story, the next one
// follows immediately, before the player can use the town. A broken house's story is always the last, because it ends with the
// house's popup.
struct TownMain::AutoTask {
    const char* name;
    UITaskRef (TownMain::*make)();
    enum Kind { opening, story, house, popup } kind;
    bool once = false; // shown at most once while the town is open, because nothing else records that it was shown
    bool IsStory() const { return kind == story || kind == house; }
};
const std::vector<TownMain::AutoTask>& TownMain::AutoTasks() {
    static const std::vector<AutoTask> all = {
        {"daily gift", &TownMain::MaybeShowDailyGift, AutoTask::popup, true},
        {"play button of a room", &TownMain::MaybeOpenConfigTask, AutoTask::opening},
        {"no lives", &TownMain::MaybeShowNoLives, AutoTask::opening},
        {"wooden lives", &TownMain::MaybeShowWoodenLivesPopup, AutoTask::opening},
        {"way to the first room", &TownMain::MaybeShowRoomDecorTutorialTask, AutoTask::opening},
        {"first tutorial", &TownMain::MaybeShowFirstTutorialTask, AutoTask::story, true},
        {"town intro", &TownMain::MaybeShowTownIntroTutorialTask, AutoTask::story},
        {"journey to the next town", &TownMain::MaybeShowNextTownComixTask, AutoTask::story, true},
        {"way back to the first town", &TownMain::MaybeShowBackToFirstTownComixTask, AutoTask::story, true},
        {"region", &TownMain::MaybeOpenRegionTask, AutoTask::story},
        {"broken house", &TownMain::MaybeShowBrokenHouseComixTask, AutoTask::house},
        {"gift link", &TownMain::MaybeOpenGiftLink, AutoTask::popup},
        {"owed offer", &TownMain::MaybeOpenOwedOffer, AutoTask::popup},
        {"personal offer", &TownMain::MaybeOpenDuvadeOffer, AutoTask::popup},
        {"live event", &TownMain::MaybeOpenEventPopup, AutoTask::popup},
        {"house after a win", &TownMain::MaybeOpenHousePopupAfterWinTask, AutoTask::popup},
        {"update reward", &TownMain::MaybeShowAppUpdateRewardTask, AutoTask::popup},
        {"rate us", &TownMain::MaybeShowAppRateUsTask, AutoTask::popup},
        {"return gift", &TownMain::MaybeShowPlayerReturnTask, AutoTask::popup},
        {"login gift", &TownMain::MaybeShowLoginRewardTask, AutoTask::popup}};
    return all;
}

// Nothing opens behind a curtain, a black screen or a loading screen.
void TownMain::OnUpdate() {
    if (!app || !checkAutoTasks || taskManager.IsBusy() || app->player().ActiveTownId() != townManager->townId) return;
    if (UiManager::GetUI<CurtainUI>() || UiManager::GetUI<BlackScreen>() || app->flow->IsLoading()) return;
    RunAutoTasksLoop();
}

void TownMain::RunAutoTasksLoop() {
    for (auto& maker : AutoTasks()) {
        UITaskRef task = MakeTask(maker);
        if (!task) continue;
        if (maker.kind == AutoTask::story) UITaskTools::AndThenNullableFn(task, [this] { return MaybeShowComixTask(); });
        if (maker.kind != AutoTask::popup) maybeOpenHousePopupAfterWin = false;
        try {
            taskManager.Enqueue(task);
        } catch (const std::exception& error) {
            logger.error(fmt::format("{}: {}", maker.name, error.what()));
            skippedTasks.push_back(&maker);
        }
        return;
    }
    checkAutoTasks = false;
    ShowUI(true);
    Device::NotifyPage("rest", "null");
    if (std::exchange(app->Get<SessionHints>().lifeWasLost, false))
        Invoke(0.6f, [this] { // waits until the lives counter has slid in
            ShowBubble(livesPane->GetRectTransform(), TooltipArrowDirection::Left, TextId::lives_levelCut);
        });
}

// If a task throws, the error is logged, and the task isn't asked again while the town is open. The tasks after it are still asked.
UITaskRef TownMain::MakeTask(const AutoTask& maker) {
    if (Contains(skippedTasks, &maker)) return nullptr;
    try {
        if (maker.IsStory() && !MayTellStories()) return nullptr;
        UITaskRef task = (this->*maker.make)();
        if (task && maker.once) skippedTasks.push_back(&maker);
        return task;
    } catch (const std::exception& error) {
        logger.error(fmt::format("{}: {}", maker.name, error.what()));
        skippedTasks.push_back(&maker);
        return nullptr;
    }
}

// Stories wait until the wooden lives have been explained, unless the popup with the explanation has failed.
bool TownMain::MayTellStories() const {
    const bool hasFailed =
        std::ranges::any_of(skippedTasks, [](auto* maker) { return maker->make == &TownMain::MaybeShowWoodenLivesPopup; });
    return !activityStopped && (hasFailed || !app->Get<WoodenLivesModule>().CanShowPopup());
}

UITaskRef TownMain::MaybeShowComixTask() {
    for (auto& maker : AutoTasks()) {
        if (!maker.IsStory()) continue;
        UITaskRef task = MakeTask(maker);
        if (!task) continue;
        if (maker.kind == AutoTask::story) UITaskTools::AndThenNullableFn(task, [this] { return MaybeShowComixTask(); });
        return task;
    }
    return nullptr;
}

// ---- openings

static bool IsWon(const TownOpenConfig& config) {
    return config.lastLevelStats && config.lastLevelStats->gameResultState == Match3GameResult::PlayerWin;
}

UITaskRef TownMain::MaybeShowDailyGift() {
    // At most one new thing is shown after a level: if it has unlocked a new booster, the very first daily gift waits for the
    // next visit.
    const bool hasNewItem = IsWon(openConfig) && WinRewards::NewItemOf(openConfig.lastLevelStats->Level().LevelId);
    if (hasNewItem && !app->player().dailyGift.openedTime) return nullptr;
    return app->Get<LiveEventsInfo>().DailyGift(*app);
}
UITaskRef TownMain::MaybeOpenConfigTask() {
    if (!std::exchange(openConfig.playBtnAction, false)) return nullptr;
    townManager->FocusAndClickOnFirstBrokenBuilding();
    return SimpleUITask::Empty();
}
UITaskRef TownMain::MaybeShowNoLives() {
    if (!std::exchange(openConfig.hasNoLives, false) || !app->game->Lives().IsZeroLives()) return nullptr;
    return app->Get<LivesPopups>().CreateNoLives(*app);
}
UITaskRef TownMain::MaybeShowWoodenLivesPopup() { return app->Get<WoodenLivesModule>().MaybeShowStartPopup(*app); }

UITaskRef TownMain::MaybeShowRoomDecorTutorialTask() {
    bool& wasShown = app->Get<SessionHints>().wayToRoomsWasShown;
    if (wasShown || !RoomDecors::IsNeedToShowTutorialInTown(app->player()) || !roomDecorBtn->object->IsActive()) return nullptr;
    UITaskRef task = tutorialShade->ShadeAndPointToTask(*roomDecorBtn->object);
    wasShown = true;
    return task;
}

// ---- stories. A town's introduction and a house's story are stored as shown before they begin.

UITaskRef TownMain::MaybeShowFirstTutorialTask() {
    UITaskRef task = comix->MaybeShowFirstTutorialTask();
    if (task) UITaskTools::AndThenNullableFn(task, [this] { return OnAvailableBuildingTask(TownInfos::firstBuildingId); });
    return task;
}

UITaskRef TownMain::MaybeShowTownIntroTutorialTask() {
    const TownInfo& info = app->player().towns.ActiveTown().Info();
    const auto& shown = app->player().tutorial.townIntroShown;
    if (info.id < TownInfos::secondTownId || Contains(shown, info.id)) return nullptr;
    app->commands->ExecuteOrFail(SetTutorialTownIntroShownCommand{info.id});
    UITaskRef task = comix->MaybeShowFirstTownBuildingTutorialTask(info);
    if (task) UITaskTools::AndThenNullableFn(task, [this, id = info.firstBuildingId] { return OnAvailableBuildingTask(id); });
    return task;
}

UITaskRef TownMain::MaybeShowNextTownComixTask() {
    const TownInfo* next = app->player().towns.GetNextTownInfo();
    const PlayerBuilding* broken = app->player().buildings.GetFirstBroken(app->player().ActiveTownId());
    if (!next || !broken || broken->id <= next->availableAfterBuildingId) return nullptr;
    return TutorialStory::ShowTownStoryTask({*app, *townManager, [this](int townId) { Travel(townId); }}, next->id);
}
UITaskRef TownMain::MaybeShowBackToFirstTownComixTask() {
    const auto& tutorial = app->player().tutorial;
    const bool isDue = app->player().ActiveTownId() == TownInfos::secondTownId && !tutorial.backToFirstTownShown &&
                       Contains(tutorial.townIntroShown, TownInfos::secondTownId);
    if (!isDue) return nullptr;
    return TutorialStory::ShowFirstTownStoryTask({*app, *townManager, [this](int townId) { Travel(townId); }});
}
UITaskRef TownMain::MaybeOpenRegionTask() { return townManager->MaybeOpenRegionTask(); }

UITaskRef TownMain::MaybeShowBrokenHouseComixTask() {
    const PlayerBuilding* broken = app->player().buildings.GetFirstBroken(app->player().ActiveTownId());
    const auto& shown = app->player().tutorial.houseComixShown;
    if (!broken || Contains(shown, broken->id)) return nullptr;
    const int id = broken->id;
    app->commands->ExecuteOrFail(SetTutorialHouseComixShownCommand{id});
    UITaskRef task = townManager->CameraToBuildingTask(id, false, true);
    UITaskTools::AndThen(task, comix->ShowBuildingComixTask(id, 0, TownComix::toTheEnd));
    UITaskTools::AndThenNullableFn(task, [this, id] { return OnBrokenBuildingTask(id); });
    return task;
}

// ---- popups

UITaskRef TownMain::MaybeOpenGiftLink() { return app->Get<ShellTasks>().GiftLink(*app); }
UITaskRef TownMain::MaybeOpenOwedOffer() { return app->Get<PaidOffers>().MaybeDeliverOwed(*app); }
UITaskRef TownMain::MaybeOpenDuvadeOffer() { return app->Get<DuvadeModule>().CreateOfferPopup("endGame"); }
UITaskRef TownMain::MaybeOpenEventPopup() { return eventHub->MaybeShowNextPopupTask(); }

UITaskRef TownMain::MaybeOpenHousePopupAfterWinTask() {
    if (!std::exchange(maybeOpenHousePopupAfterWin, false) || !IsWon(openConfig) || !openConfig.lastLevelStats->start.buildingId)
        return nullptr;
    const auto building = townManager->GetBuildingToOpenPopupAfterWin(*openConfig.lastLevelStats->start.buildingId);
    if (!building) {
        logger.error("GetBuildingToOpenPopupAfterWin returns null. Probably, because user has invalid buildings setup");
        return nullptr;
    }
    // The camera may still show another house, because a gift can change which house is next.
    townManager->CameraToBuildingTask(building->id, false, false)->StartTask();
    return building->state == BuildingState::available ? OnAvailableBuildingTask(building->id) : OnBrokenBuildingTask(building->id);
}
UITaskRef TownMain::MaybeShowAppUpdateRewardTask() { return app->Get<ShellTasks>().UpdateReward(*app); }
UITaskRef TownMain::MaybeShowAppRateUsTask() {
    const bool isCampaign = IsWon(openConfig) && openConfig.lastLevelStats->start.reason == Match3GameReason::Common;
    return isCampaign ? app->Get<ShellTasks>().RateUs(*app) : nullptr;
}
UITaskRef TownMain::MaybeShowPlayerReturnTask() { return app->Get<ShellTasks>().PlayerReturn(*app); }
UITaskRef TownMain::MaybeShowLoginRewardTask() { return app->Get<ProfilePopups>().MaybeCreateLoginReward(*app); }
