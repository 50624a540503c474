#pragma once
#include "ui/screens/UIPopupBase.h"

// Shows what can be won while an event of the type "chest" runs. No event opens this popup yet. It must be opened over a board,
// because in town the counters would cover it:
//
//     UiManager::CreateUi<ChestEventPopup>(app).Initialize();
class ChestEventPopup : public UIPopupBase {
public:
    static constexpr UseTemplate useTemplate{"ChestEventPopup"};
    void Initialize();
};
