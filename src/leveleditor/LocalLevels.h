#pragma once
#include <string>
#include "drawing/LevelDrawing.h"

// Levels that a designer keeps on this machine, beside the campaign.
namespace LocalLevels {
void Save(const LevelDrawing& drawing);                 // NUMBER.txt to read, .png to look at, .bytes to open
LevelStructure Read(const std::string& file);           // plain, or scrambled like the game's own data
}
