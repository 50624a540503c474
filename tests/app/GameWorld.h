#pragma once
#include <filesystem>
#include <unistd.h>
#include "app/Features.h"
#include "engine/Files.h"
#include "engine/draw/Screen.h"
#include "tests/TestWorld.h"

// The whole game in a window of 1920 × 1080.
struct GameWorld : TestWorld {
    GameWorld() {
        static const bool started = (Features::AddComponents(), true);
        static_cast<void>(started);
        Screen::SetDeviceSize({1920, 1080});
        Files::SetDataFolder((std::filesystem::temp_directory_path() / ("cloverbay-test-" + std::to_string(getpid()))).string());
    }
    ~GameWorld() { std::filesystem::remove_all(Files::DataFolder()); }
};
