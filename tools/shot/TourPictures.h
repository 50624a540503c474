#pragma once
#include <functional>
#include <string>
#include "engine/draw/Texture.h"

// Somebody with nothing but a finger goes through the game; each screen on the way becomes a picture. "tour": a new player's
// first levels. "console": a developer tries the console.
struct TourOrder {
    std::string name;
    int width = 1920, height = 1080;
    std::function<void(const std::string& name, const Pixels& picture)> save;
};
bool IsTour(const std::string& name);
void DrawTour(const TourOrder& order);          // throws what stopped the player
