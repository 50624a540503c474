#pragma once
#include "engine/scene/Component.h"

class Game;

// Handles Escape and a phone's back button. If a press anywhere on the screen would continue, the key continues, too. Otherwise
// it closes the topmost screen in the same way as that screen's own button. If no screen can be closed, it leaves full-screen
// mode. It never gives up a level.
struct BackKey : Component {
    Game* game = nullptr;
    void OnUpdate() override;

private:
    bool CloseInLevel() const; // false: none of the level's questions, hints or panels is open
};
