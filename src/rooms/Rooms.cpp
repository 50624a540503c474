#include "ui/services/Rooms.h"
#include "rooms/RoomCamera.h"
#include "rooms/RoomDecorScene.h"
#include "rooms/RoomList.h"
#include "rooms/RoomPopups.h"
#include "ui/App.h"
#include "ui/Feature.h"

namespace {

struct DecorRooms : Rooms {
    CommonPopup* CreateRoomList(App& app) override { return &Templates::Create<RoomDecorListPopup>().Init(app); }
};

}

Feature RoomsFeature() {
    return {.addComponents = ComponentTypes::Add<RoomCamera, DecorVariant, DecorVariantIcon, ActionPopupIcon, ActionPopup, DecorStep,
                                                 DecorStepList, RoomDecorUi, RoomDecorUiTutorialStep, RoomDecorUiTutorial, RoomIntroPopup,
                                                 DecorCouponsPopup, RoomDecorListItem, RoomDecorListPopup, RoomDecorScene>,
            .samples = {{"Decor/DecorCouponsPopup", [](SceneObject& copy, App&) { copy.Need<DecorCouponsPopup>().Init(true); }},
                        {"RoomDecorListPopup", [](SceneObject& copy, App& app) { copy.Need<RoomDecorListPopup>().Init(app); }}},
            .registerServices = [](App& app) { app.Register<Rooms>(std::make_shared<DecorRooms>()); }};
}
