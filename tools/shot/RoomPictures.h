#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>
#include "engine/draw/Texture.h"

using SavePicture = std::function<void(const std::string& name, const Pixels& picture)>;

// Every room as found, begun, half done, finished in each style and mixed; then each step with all its choices. Tells how many
// places the player's finger can't reach in one of these windows.
void DrawRooms(const std::vector<std::pair<int, int>>& sizes, const SavePicture& save);
