#include "level/ChestEventPopup.h"

void ChestEventPopup::Initialize() {
    for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { TweenOutAndClose(); });
    TweenIn();
}
