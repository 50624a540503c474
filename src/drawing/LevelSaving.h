#pragma once
#include "drawing/LevelDrawing.h"

namespace LevelSaving {

// Returns the level's text with the designer's changes; every other line stays as it is. `text` is the current content of the
// file; if it is empty, a new text is written. Throws if the text can't express the level.
std::string Text(const LevelDrawing& drawing, const std::string& text, const std::string& file);

// Returns the text with `record` in place of its level. Use it for a level that was drawn elsewhere; its board can have another
// size.
std::string TakeOver(const LevelStructure& record, const std::string& text, const std::string& file);

// Whether saving the drawing would overwrite what somebody else has changed in the text in the meantime.
bool OverwritesChanges(const LevelDrawing& drawing, const std::string& text, const std::string& file);

}
