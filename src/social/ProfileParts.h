#pragma once
#include "engine/draw/Label.h"
#include "player/state/Lang.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/people/AvatarCache.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// What the popups about the player share.

// The player's own face, wherever it comes from; a downloaded one is kept.
class OwnFace {
public:
    void ShowIn(App& app, Image& image);

private:
    AvatarCache cache{1};
};

std::string SupportId(const App& app);                  // what support asks for: the player's id, and the build's name if it has one
const char* OwnName(Lang lang);                         // as its speakers call it
void CopyAndTell(const std::string& text, FlyTextAnimator& flyText);
