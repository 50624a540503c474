#pragma once
#include "ui/screens/CommonPopup.h"

// A popup that is a place of its own and fills the screen. It appears where others bounce in.
class ScenePopup : public CommonPopup {
protected:
    void InitBindings() override;
};
