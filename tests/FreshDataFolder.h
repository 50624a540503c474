#pragma once
#include "engine/Files.h"
#include "tests/TempFolder.h"

// An empty folder for saves and settings in the place of the player's own, for as long as it lives.
struct FreshDataFolder : TempFolder {
    FreshDataFolder() { Files::SetDataFolder(path); }
};
