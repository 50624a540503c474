#include "rooms/RoomPopups.h"
#include "engine/Clock.h"
#include "player/state/RoomDecors.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"

void RoomIntroPopup::ShowIntroPopup(Owner& owner, int roomId, std::function<void(RoomIntroPopup&)> callback) {
    TemplatesAddr::Create<RoomIntroPopup>(
        owner, RoomDecors::addressById.at(roomId) + RoomDecors::introPopupSuffix,
        [roomId, callback = std::move(callback)](RoomIntroPopup& popup) { callback(popup.Init(roomId)); });
}
RoomIntroPopup& RoomIntroPopup::Init(int roomId) {
    for (auto& button : {blackVeil, rootBtn})
        button->onClick.Add(this, [this] {
            if (Clock::Time() >= allowClickAt) HideAndClose();
        });
    LocalizedText::Of(*text).Initialize(TextIdFn::RoomDecorRoomIntroPhoto(roomId));
    Initialized();
    return *this;
}
void RoomIntroPopup::BeforeFirstShow() { allowClickAt = Clock::Time() + forbidClickCooldown; }

DecorCouponsPopup& DecorCouponsPopup::Init(bool needCoupons) {
    for (auto& button : {blackVeil, closeBtn, okBtn}) button->onClick.Add(this, [this] { HideAndClose(); });
    LocalizedText::Of(*titleText)
        .Initialize(needCoupons ? TextId::roomDecor_couponsPopup_needCouponsTitle : TextId::Tutorial_Title_HowDoesItWorks);
    Initialized();
    return *this;
}
