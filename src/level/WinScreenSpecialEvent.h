#pragma once
#include "ui/screens/UiBase.h"
#include "ui/widgets/Btn.h"

// Replaces the win screen after a special event's level, which has no rewards to show. No event has such levels yet, so the game
// never opens this screen. The code to open it is:
//
//     UiManager::CreateUi<WinScreenSpecialEvent>(app).Initialize();
class WinScreenSpecialEvent : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"WinScreenSpecialEvent"};
    Ref<Btn> closeBtn; // covers the whole screen
    Ref<RectTransform> title;
    FIELDS(closeBtn, title)
    void Initialize();

private:
    void GoOn();
};
