#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>
#include "engine/draw/Texture.h"

using SavePicture = std::function<void(const std::string& name, const Pixels& picture)>;

// Draws every room unchanged, after the first steps, half finished, finished in each style, and finished in mixed styles. Then
// draws each step with all its choices. Prints the faults in the layout of the steps at each of these window sizes, such as a
// button that covers a step's circle, and their total number.
void DrawRooms(const std::vector<std::pair<int, int>>& sizes, const SavePicture& save);
