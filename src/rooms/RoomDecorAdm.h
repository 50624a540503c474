#pragma once
#include "player/state/Player.h"
#include "ui/adm/AdmBg.h"
#include "ui/adm/EditFields.h"

class RoomDecorScene;
struct App;

// Developer controls in the upper left corner of a room: coupons, steps, time.
class RoomDecorAdm {
public:
    explicit RoomDecorAdm(RoomDecorScene& room) : room(room) {}
    void Init(App& newApp);
    void Draw();

private:
    void Expand(bool expand);
    void Change(std::function<void(Player&, PlayerRoomDecor&)> action);
    void SetSteps(int count);
    void SetCoupons(int count);
    void EndIn(TimeSpan left);

    RoomDecorScene& room;
    App* app = nullptr;
    bool isAdm = false, isAdmExpanded = false;
    GUIScale guiScale = GUIScale::Default;
    Ref<AdmBg> admBg;
    IntField decorCouponField{"Decor coupons", 100}, stepIdxField{"", 0};
};
