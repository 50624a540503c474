#pragma once
#include "engine/scene/Component.h"

class CommonPopup;

// A panel beside another popup. Beside the popup that starts a level, it shows an event for which the level counts. Beside the
// popup about lives, it shows the other town's lives.
struct ExtraPanel : Component {
    Ref<CommonPopup> popup;
    void SetPopup(CommonPopup& host);
    virtual void PostInit() {}                          // called after the panel has been placed in its popup
};
struct ExtraPanelProvider {
    virtual ~ExtraPanelProvider() = default;
    virtual ExtraPanel* CreateExtraPanel(Transform& parent) = 0;                // null if there is nothing to show now
};
