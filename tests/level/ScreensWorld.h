#pragma once
#include "tests/ui/PlayerWorld.h"
#include "ui/Feature.h"

Feature LevelFeature();

// A world in which templates of the board and its screens can be copied.
struct TemplatesWorld : UiWorld {
    TemplatesWorld() { LevelFeature().addComponents(); }
};

// The same with a player and the services that screens use.
struct ScreensWorld : PlayerWorld {
    explicit ScreensWorld(const std::string& playerFields = "") : PlayerWorld(playerFields) { LevelFeature().addComponents(); }
};
