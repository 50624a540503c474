#pragma once
#include "ui/screens/UIPopupBase.h"

// What there is to win while an event of the type "chest" runs. It belongs beside a board: in town the counters would lie over it. No
// event opens it yet:
//
//     UiManager::CreateUi<ChestEventPopup>(app).Initialize();
class ChestEventPopup : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"ChestEventPopup"};
    void Initialize();
};
