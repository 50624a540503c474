#pragma once
#include "engine/scene/Component.h"

class Game;

// Handles Escape and a phone's back button. On a screen where a press anywhere continues, the key continues, too. Otherwise it closes the
// topmost screen as that screen's own button would, or else leaves full-screen mode. It never gives up a level.
struct BackKey : Component {
    Game* game = nullptr;
    void OnUpdate() override;

private:
    bool CloseInLevel() const;                          // false: no question or panel of the level is open
};
