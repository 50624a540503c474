#include "leveldrawing/LevelSaving.h"
#include "engine/json/JsonRecord.h"
#include "match3/levelfiles/LevelText.h"

std::string LevelSaving::Text(const LevelDrawing& drawing, const std::string& text, const std::string& file) {
    const LevelStructure result = drawing.Result();
    if (text.empty()) return TakeOver(result, text, file);
    return LevelText::Change(text, file, LevelDrawing::Open(drawing.opened).Result(), result, drawing.Growth());
}
std::string LevelSaving::TakeOver(const LevelStructure& record, const std::string& text, const std::string& file) {
    if (text.empty()) return LevelText::Change("", file, {}, record, {});
    const LevelStructure there = LevelText::Parse(text, file).record;
    const Point middle((record.GetWidth() - there.GetWidth()) / 2, (record.GetHeight() - there.GetHeight()) / 2);
    return LevelText::Change(text, file, LevelDrawing::Open(there).Result(), record, middle);
}
bool LevelSaving::OverwritesChanges(const LevelDrawing& drawing, const std::string& text, const std::string& file) {
    auto treeOf = [](const LevelStructure& record) { return JsonHelper::ToTree(LevelDrawing::Open(record).Result()); };
    const JsonValue began = treeOf(drawing.opened), there = treeOf(LevelText::Parse(text, file).record),
                    drawn = JsonHelper::ToTree(drawing.Result());
    bool does = false;
    LevelStructure::EachField(drawing.opened, [&](FieldKey key, auto&) {
        const std::string_view name = key.name;
        does |= there[name] != began[name] && drawn[name] != began[name] && drawn[name] != there[name];
    });
    return does;
}
