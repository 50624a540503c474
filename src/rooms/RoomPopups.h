#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// Shows how the room looked long ago: a photo with a caption.
class RoomIntroPopup : public CommonPopup {
public:
    static constexpr float forbidClickCooldown = 2; // seconds during which taps don't close the popup
    Ref<Btn> rootBtn;
    Ref<Label> text;
    FIELDS_ON(CommonPopup, rootBtn, text)

    // Loads the popup's template, which is part of the room's content.
    static void ShowIntroPopup(Owner& owner, int roomId, std::function<void(RoomIntroPopup&)> callback);
    RoomIntroPopup& Init(int roomId);

protected:
    void BeforeFirstShow() override;

private:
    double allowClickAt = 0;
};

// Explains how to get coupons.
class DecorCouponsPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"Decor/DecorCouponsPopup"};
    Ref<Btn> closeBtn, okBtn;
    Ref<Label> titleText;
    FIELDS_ON(CommonPopup, closeBtn, okBtn, titleText)
    // needCoupons: true if the player has too few coupons for a step; false if the player has tapped the number of coupons.
    DecorCouponsPopup& Init(bool needCoupons);
};
