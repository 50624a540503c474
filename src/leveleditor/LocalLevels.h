#pragma once
#include <string>
#include "drawing/LevelDrawing.h"

// Levels that a designer keeps on this machine, beside the campaign.
namespace LocalLevels {
void Save(const LevelDrawing& drawing);                 // NUMBER.txt to read, .png to look at, .bytes to open
std::optional<LevelStructure> Find(int number);         // empty: there is none that can be opened
LevelStructure Read(const std::string& file);           // plain, or scrambled like the game's own data
}
