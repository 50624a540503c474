#pragma once
#include "ui/widgets/Btn.h"

struct App;

// A round button that switches music or sounds off and on. It is grey while they are off. The choice is stored in the player's
// state.
class SoundSwitch : public Component {
public:
    enum class Of { music, sounds } of = Of::music;
    Ref<Btn> btn;
    Ref<Image> off;
    FIELDS(of, btn, off)
    void Init(App& newApp);

private:
    bool IsMuted() const;
    App* app = nullptr;
};
ENUM_NAMES(SoundSwitch::Of, music, sounds)
