#include "level/WinScreenSpecialEvent.h"
#include "engine/motion/Tween.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/services/Flow.h"

void WinScreenSpecialEvent::Initialize() {
    title->SetLocalScale(0);
    Tweens::Scale(title.get(), 1, 0.5f);
    Invoke(0.3f, [this] { closeBtn->onClick.Add(this, [this] { GoOn(); }); });
}
void WinScreenSpecialEvent::GoOn() {
    closeBtn->onClick.Clear();
    Invoke(Constants::LoadWithCurtainFadeInDuration, [this] { CloseUI(); }); // by then the curtain is closed
    app->flow->OnWinScreenClosed();
}
