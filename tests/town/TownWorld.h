#pragma once
#include "tests/level/ScreensWorld.h"

Feature TutorialFeature();
Feature TownFeature();

// A player and everything that the town's screens use, without the rest of the game.
struct TownWorld : ScreensWorld {
    explicit TownWorld(const std::string& playerFields = "") : ScreensWorld(playerFields) {
        TutorialFeature().addComponents();
        TownFeature().addComponents();
    }
    ~TownWorld() { // the town's screen still uses the app when it is destroyed
        Content::Forget();
        World::Clear();
    }
};
