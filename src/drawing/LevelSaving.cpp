#include "drawing/LevelSaving.h"
#include "match3/board/LevelText.h"

std::string LevelSaving::Text(const LevelDrawing& drawing, const std::string& text, const std::string& file) {
    const LevelStructure result = drawing.Result();
    if (text.empty()) return LevelText::Change("", file, {}, result, {});
    return LevelText::Change(text, file, LevelDrawing::Open(drawing.opened).Result(), result, drawing.Growth());
}
