#pragma once
#include <functional>
#include "engine/draw/Texture.h"
#include "tests/Way.h"

// Draws a scripted playthrough: a picture for each moment that it shows.
struct WayPictures {
    int width = 1920, height = 1080;
    WayOptions options;
    std::function<void(const std::string& name, const Pixels& picture)> save;       // `name`: for example "tour-01-start"
};
void DrawWay(const Way& way, const WayPictures& pictures);          // throws if an error has stopped the player or was logged
