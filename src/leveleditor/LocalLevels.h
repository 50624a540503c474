#pragma once
#include <string>
#include "leveldrawing/LevelDrawing.h"

// Levels that a designer stores on this machine, outside the campaign.
namespace LocalLevels {
void Save(const LevelDrawing& drawing);         // writes NUMBER.bytes for Find, NUMBER.txt and .png for people
std::optional<LevelStructure> Find(int number); // empty: there is none, or it can't be opened
LevelStructure Read(const std::string& file);   // plain, or encrypted like the game's own data
}
