#pragma once
#include "engine/files/Files.h"
#include "tests/helpers/TempFolder.h"

// An empty folder for saves and settings that replaces the player's own as long as this object exists.
struct FreshDataFolder : TempFolder {
    FreshDataFolder() { Files::SetDataFolder(path); }
};
