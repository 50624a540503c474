// Takes over a level that the editor saved; what only the text knows stays.
#include <fmt/format.h>
#include <sstream>
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "foundation/Json.h"
#include "tools/levels/Commands.h"

namespace {

template<class T> void Cut(LevelStructure::Cells<T>& map, IntRect to) {
    map.assign(map.begin() + to.minX, map.begin() + to.maxX + 1);
    for (auto& column : map) column = std::vector<T>(column.begin() + to.minY, column.begin() + to.maxY + 1);
}
template<class T> void Cut(std::optional<LevelStructure::Cells<T>>& map, IntRect to) {
    if (map) Cut(*map, to);
}
template<class T> void Cut(T&, IntRect) {}              // no map

// The editor's own boards are 12 x 9: only the part with cells or water is the level. Of a board that it was given it
// keeps the size, but not that of all maps.
void CutToBoard(LevelStructure& record, bool isEditorsBoard) {
    IntRect used{0, record.GetWidth() - 1, 0, record.GetHeight() - 1};
    if (isEditorsBoard) {
        used = {64, -1, 64, -1};
        for (int x = 0; x < record.GetWidth(); ++x)
            for (int y = 0; y < record.GetHeight(); ++y)
                if (record.GetFieldValue(x, y) || record.GetTunerWater(x, y))
                    used = {std::min(used.minX, x), std::max(used.maxX, x), std::min(used.minY, y), std::max(used.maxY, y)};
        if (used.maxX < 0) throw Error("the board has no cell");
    }
    LevelStructure::EachField(record, [&](FieldKey, auto& member) { Cut(member, used); });
    const Point corner(used.minX, used.minY);
    if (record.Teleports)
        for (auto& teleport : *record.Teleports) teleport = {teleport.In - corner, teleport.Out - corner};
}

template<class T> void DropEmpty(std::optional<LevelStructure::Cells<T>>& map) {
    if (map && std::ranges::all_of(*map, [](auto& column) { return std::ranges::all_of(column, [](const T& cell) { return cell == T(); }); })) map.reset();
}
template<class T> void DropEmpty(T&) {}                 // no map

// The editor saves some maps and contents in any case: those that say nothing go.
LevelStructure WithoutEmpty(LevelStructure record) {
    const auto spawns = record.BornPoints;              // no spawn cell at all is something else than the usual ones
    LevelStructure::EachField(record, [](FieldKey, auto& member) { DropEmpty(member); });
    record.BornPoints = spawns;
    if (record.SurprizeChipTypeSpawnBalance) {
        std::erase_if(*record.SurprizeChipTypeSpawnBalance, [](auto& balance) { return balance.Val1 <= 0 && balance.Val2 <= 0; });
        if (record.SurprizeChipTypeSpawnBalance->empty()) record.SurprizeChipTypeSpawnBalance.reset();
    }
    return record;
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
        std::istringstream text(Files::ReadOrFail(path));
        for (std::string line; std::getline(text, line);) {
            std::istringstream words(line);
            std::string key, sign, meaning;
            words >> key >> sign >> meaning;
            if (line.starts_with("//")) comments += line + "\n";
            else if (key == "sign") signs[sign] = meaning;
        }
    }
    CutToBoard(record, record.GetWidth() != level.record.GetWidth() || record.GetHeight() != level.record.GetHeight());
    record = WithoutEmpty(std::move(record));
    record.LevelId = number;
    record.GroupId = 1;
    if (JsonHelper::ToJson(record) == JsonHelper::ToJson(WithoutEmpty(level.record))) return true;
    level.record = std::move(record);
    const std::string text = comments + LevelText::Write(level, signs);
    LevelText::Parse(text, path);                       // never leaves a file that can't be read
    AtomicWrite(path, text);
    return true;
}
