#pragma once
#include "engine/scene/Component.h"

class Game;

// Escape, and a phone's own way back: goes on where a press anywhere does, closes what lies on top as its button would, or else leaves
// the full screen. It never gives a level up.
struct BackKey : Component {
    Game* game = nullptr;
    void OnUpdate() override;

private:
    bool CloseInLevel() const;                          // false: none of the level's own is open
};
