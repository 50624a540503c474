#pragma once
#include "ui/screens/CommonPopup.h"

// A popup that shows a scene of its own and fills the screen. It fades in; other popups bounce in.
class ScenePopup : public CommonPopup {
protected:
    void InitBindings() override;
};
