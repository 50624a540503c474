#pragma once
#include "leveldrawing/LevelDrawing.h"

namespace LevelSaving {

// Returns the level's text with the designer's changes; every other line stays as it is. `text` is the current content of the
// file; if it is empty, a new text is written. Throws if the text can't express the level.
std::string Text(const LevelDrawing& drawing, const std::string& text, const std::string& file);

// Returns the text with `record` as its new level. Unlike the function above, this one also accepts a level that wasn't opened
// from this text, even if its board has another size.
std::string TakeOver(const LevelStructure& record, const std::string& text, const std::string& file);

// Whether saving the drawing would overwrite what somebody else has changed in the text in the meantime.
bool OverwritesChanges(const LevelDrawing& drawing, const std::string& text, const std::string& file);

}
