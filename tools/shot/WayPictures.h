#pragma once
#include <functional>
#include "engine/draw/Texture.h"
#include "tests/helpers/Way.h"

// Settings for DrawWay. `save` receives a picture of each moment that the playthrough marks with Hand::Show.
struct WayPictures {
    int width = 1920, height = 1080;
    WayOptions options;
    std::function<void(const std::string& name, const Pixels& picture)> save; // `name`: for example "tour-01-start"
};
// Runs a scripted playthrough and saves its pictures. Throws if the playthrough fails, or if the game has logged an error.
void DrawWay(const Way& way, const WayPictures& pictures);
