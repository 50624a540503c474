#pragma once
#include <filesystem>
#include "app/Features.h"
#include "engine/files/Files.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/helpers/TestWorld.h"

// The whole game in a window of 1920 × 1080.
struct GameWorld : TestWorld {
    GameWorld() { Features::AddComponents(); }
    const FreshDataFolder data;
};
