#pragma once
#include <functional>
#include "engine/draw/Texture.h"
#include "tests/Way.h"

// A scripted player goes a way through the game; each moment that is shown on it becomes a picture.
struct WayPictures {
    int width = 1920, height = 1080;
    WayOptions options;
    std::function<void(const std::string& name, const Pixels& picture)> save;       // "tour-01-start"
};
void DrawWay(const Way& way, const WayPictures& pictures);          // throws what stopped the player
