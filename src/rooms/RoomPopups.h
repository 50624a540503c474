#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// How the room looked long ago: a photo with a line below it.
class RoomIntroPopup : public CommonPopup {
public:
    static constexpr float forbidClickCooldown = 2;     // seconds in which no tap closes it
    Ref<Btn> rootBtn;
    Ref<Label> text;
    FIELDS_ON(CommonPopup, rootBtn, text)

    // Its template comes with the room.
    static void ShowIntroPopup(Owner& owner, int roomId, std::function<void(RoomIntroPopup&)> callback);
    RoomIntroPopup& Init(int roomId);

protected:
    void BeforeFirstShow() override;

private:
    double allowClickAt = 0;
};

// Where coupons come from.
class DecorCouponsPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"Decor/DecorCouponsPopup"};
    Ref<Btn> okBtn;
    Ref<Label> titleText;
    FIELDS_ON(CommonPopup, okBtn, titleText)
    DecorCouponsPopup& Init(bool needCoupons);          // false: the player has enough, and only asked
};
