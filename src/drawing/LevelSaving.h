#pragma once
#include "drawing/LevelDrawing.h"

namespace LevelSaving {

// The level's text with what the designer changed, and every other line as it stands there. `text` is the file as it is now;
// empty: a new one. Throws what the text can't hold.
std::string Text(const LevelDrawing& drawing, const std::string& text, const std::string& file);

// The same for a level that was drawn elsewhere: the text becomes that one, whatever size its board has.
std::string TakeOver(const LevelStructure& record, const std::string& text, const std::string& file);

// The drawing has changed what somebody else has changed in the text meanwhile: that would go.
bool Undoes(const LevelDrawing& drawing, const std::string& text, const std::string& file);

}
