#pragma once
#include "ui/screens/UIPopupBase.h"

// Shows what can be won while an event of the type "chest" runs. Open it over a board: in town, the counters would cover it. No
// event opens it yet:
//
//     UiManager::CreateUi<ChestEventPopup>(app).Initialize();
class ChestEventPopup : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"ChestEventPopup"};
    void Initialize();
};
