#pragma once
#include "player/gamedata/LiveEvents.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

struct App;

// While this event runs, won levels bring twice as many coupons for a room.
namespace HappyTimesEvents {
std::optional<ActiveEventMeta> GetActiveSimple(const App& app);
bool IsActiveAndHasRoom(const App& app);
}

class HappyTimesPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"HappyTimesPopup"};
    Ref<Btn> closeBtn, okBtn;
    Ref<Label> timerText;
    FIELDS_ON(CommonPopup, closeBtn, okBtn, timerText)
    HappyTimesPopup& Init(const ActiveEventMeta& active);

private:
    void UpdateTimer();
    DateTime finishTime;
};
