#include "app/AppComponents.h"
#include "app/Game.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "engine/scene/ComponentFields.h"
#include "match3/screens/Match3Components.h"
#include "town/TownScene.h"
#include "tutorial/TutorialComponents.h"
#include "ui/UiComponents.h"

void AddAppComponentTypes() {
    AddUiComponentTypes();
    AddMatch3ComponentTypes();
    AddTutorialComponentTypes();
    ComponentTypes::Add<TownMain, RoomDecorScene, BuildingAvailablePopup, GameLoop, AppLoadingScreen, AppStartGDPRScreen, AppStartScreen, AppUpdatePopup, AppUpdateRewardPopup,
        AppRateUsPopup, PlayerReturnPopup, MessagePopup, CommonMessagePopup, TextMessagePopup>();
}
