#pragma once
#include "engine/scene/Component.h"

class CommonPopup;

// A panel beside another popup. Beside the popup that starts a level, it shows an event for which the level counts. Each of the
// two towns can have its own lives: beside a popup about lives, the panel shows those of the town that the player isn't in.
struct ExtraPanel : Component {
    Ref<CommonPopup> popup;
    void SetPopup(CommonPopup& host);
    virtual void PostInit() {} // called after the panel has been placed in its popup
};
struct ExtraPanelProvider {
    virtual ~ExtraPanelProvider() = default;
    virtual ExtraPanel* CreateExtraPanel(Transform& parent) = 0; // null if there is nothing to show now
};
