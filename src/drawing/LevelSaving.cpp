#include "drawing/LevelSaving.h"
#include "match3/board/LevelText.h"

std::string LevelSaving::Text(const LevelDrawing& drawing, const std::string& text, const std::string& file) {
    const LevelStructure result = drawing.Result();
    if (text.empty()) return LevelText::Change("", file, {}, result, {});
    return LevelText::Change(text, file, LevelDrawing::Open(drawing.opened).Result(), result, drawing.Growth());
}
std::string LevelSaving::TakeOver(const LevelStructure& record, const std::string& text, const std::string& file) {
    const LevelStructure there = LevelText::Parse(text, file).record;
    const Point middle((record.GetWidth() - there.GetWidth()) / 2, (record.GetHeight() - there.GetHeight()) / 2);
    return LevelText::Change(text, file, LevelDrawing::Open(there).Result(), record, middle);
}
