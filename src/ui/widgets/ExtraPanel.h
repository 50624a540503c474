#pragma once
#include "engine/scene/Component.h"

class CommonPopup;

// A panel beside the popup of a level or of lives: it shows an event for which the level counts, or the other town's lives.
struct ExtraPanel : Component {
    Ref<CommonPopup> popup;
    void SetPopup(CommonPopup& host);
    virtual void PostInit() {}                          // called after the panel has been placed in its popup
};
struct ExtraPanelProvider {
    virtual ~ExtraPanelProvider() = default;
    virtual ExtraPanel* CreateExtraPanel(Transform& parent) = 0;                // null if there is nothing to show now
};
