// Takes over a level that the editor saved; what only the text knows stays.
#include <fmt/format.h>
#include <sstream>
#include "engine/AtomicWrite.h"
#include "foundation/Json.h"
#include "tools/levels/Commands.h"

namespace {

template<class T> void Cut(std::vector<std::vector<T>>& map, IntRect to) {
    map.assign(map.begin() + to.minX, map.begin() + to.maxX + 1);
    for (auto& column : map) column = std::vector<T>(column.begin() + to.minY, column.begin() + to.maxY + 1);
}
template<class T> void Cut(std::optional<std::vector<std::vector<T>>>& map, IntRect to) {
    if (map) Cut(*map, to);
}
template<class T> void Cut(T&, IntRect) {}              // no map

// The editor's boards are all 12 x 9: only the part with cells or water is the level.
void CutToBoard(LevelStructure& record) {
    IntRect used{64, -1, 64, -1};
    for (int x = 0; x < record.GetWidth(); ++x)
        for (int y = 0; y < record.GetHeight(); ++y)
            if (record.GetFieldValue(x, y) || record.GetTunerWater(x, y))
                used = {std::min(used.minX, x), std::max(used.maxX, x), std::min(used.minY, y), std::max(used.maxY, y)};
    if (used.maxX < 0) throw Error("the board has no cell");
    LevelStructure::EachField(record, [&](FieldKey, auto& member) { Cut(member, used); });
    const Point corner(used.minX, used.minY);
    if (record.Teleports)
        for (auto& teleport : *record.Teleports) teleport = {teleport.In - corner, teleport.Out - corner};
}

}

bool Take(int number, const std::string& file) {
    const std::string path = Campaign::PathOf(number);
    LevelStructure record = LevelFile::Read(file);
    CampaignLevel level;
    std::string comments;
    std::map<std::string, std::string> signs;
    if (Campaign::Has(number)) {
        level = Campaign::Read(number);
        std::istringstream text(Campaign::ReadFile(path));
        for (std::string line; std::getline(text, line);) {
            std::istringstream words(line);
            std::string key, sign, meaning;
            words >> key >> sign >> meaning;
            if (line.starts_with("//")) comments += line + "\n";
            else if (key == "sign") signs[sign] = meaning;
        }
    }
    if (record.GetWidth() != level.record.GetWidth() || record.GetHeight() != level.record.GetHeight()) CutToBoard(record);
    if (record.SurprizeChipTypeSpawnBalance) {
        std::erase_if(*record.SurprizeChipTypeSpawnBalance, [](auto& balance) { return balance.Val1 <= 0 && balance.Val2 <= 0; });
        if (record.SurprizeChipTypeSpawnBalance->empty()) record.SurprizeChipTypeSpawnBalance.reset();
    }
    record.LevelId = number;
    record.GroupId = 1;
    if (JsonHelper::ToJson(record) == JsonHelper::ToJson(level.record)) return true;
    level.record = std::move(record);
    const std::string text = comments + LevelText::Write(level, signs);
    LevelText::Parse(text, path);                       // never leaves a file that can't be read
    AtomicWrite(path, text);
    return true;
}
