#pragma once
#include <filesystem>
#include <unistd.h>
#include "engine/Files.h"

// An empty folder for saves and settings in the place of the player's own, for as long as it lives.
struct FreshDataFolder {
    FreshDataFolder() { Files::SetDataFolder(path); }
    ~FreshDataFolder() { std::filesystem::remove_all(path); }
    FreshDataFolder(const FreshDataFolder&) = delete;
    const std::string path = (std::filesystem::temp_directory_path() / ("cloverbay-data-" + std::to_string(getpid()))).string();
};
