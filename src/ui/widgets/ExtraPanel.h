#pragma once
#include "engine/scene/Component.h"

class CommonPopup;

// Something beside the popup of a level or of lives: an event that the level counts for, the other town's lives.
struct ExtraPanel : Component {
    Ref<CommonPopup> popup;
    void SetPopup(CommonPopup& host);
    virtual void PostInit() {}                          // it stands in its popup
};
struct ExtraPanelProvider {
    virtual ~ExtraPanelProvider() = default;
    virtual ExtraPanel* CreateExtraPanel(Transform& parent) = 0;                // null: none now
};
