#pragma once
#include <functional>
#include <string>
#include "engine/draw/Texture.h"

// A scripted player goes through the first hours of the game; each screen on the way becomes a picture.
struct TourOrder {
    int width = 1920, height = 1080;
    std::function<void(const std::string& name, const Pixels& picture)> save;
};
void DrawTour(const TourOrder& order);          // throws what stopped the player
