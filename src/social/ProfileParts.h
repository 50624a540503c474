#pragma once
#include "engine/draw/Label.h"
#include "player/state/Lang.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/people/AvatarCache.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// Shared by the popups about the player.

// The player's own face, from whatever source; a downloaded one is cached.
class PlayerAvatar {
public:
    void ShowIn(App& app, Image& image);

private:
    AvatarCache cache{1};
};

// For support: returns the player's id and, if the build has a name, that name.
std::string SupportId(const App& app);
const char* OwnName(Lang lang); // the language's name in that language
void CopyAndConfirm(const std::string& text, FlyTextAnimator& flyText);
