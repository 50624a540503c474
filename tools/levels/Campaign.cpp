#include "tools/levels/Campaign.h"
#include <fmt/format.h>
#include <sstream>
#include "engine/Files.h"
#include "foundation/TextParser.h"

Campaign::Range Campaign::Range::Parse(const std::string& words) {
    const size_t dash = words.find('-');
    auto first = TextParser::Int(words.substr(0, dash)), last = dash == std::string::npos ? first : TextParser::Int(words.substr(dash + 1));
    if (!first || !last || *first < 1 || *last < *first || *last > AppLevelsMeta::levelNum)
        throw Error(fmt::format("\"{}\" are no levels; write 61 or 61-70, up to {}", words, AppLevelsMeta::levelNum));
    return {*first, *last};
}

std::string Campaign::PathOf(int number) { return folder + std::to_string(number) + ".level"; }
bool Campaign::Has(int number) { return std::filesystem::exists(PathOf(number)); }
CampaignLevel Campaign::Read(int number) { return LevelText::Parse(Files::ReadOrFail(PathOf(number)), PathOf(number)); }

std::string Campaign::PlaceOf(int number, Point cell) {
    std::istringstream text(Files::ReadOrFail(PathOf(number)));
    std::string line;
    int lines = 0, rows = -1;
    while (std::getline(text, line)) {
        ++lines;
        if (line.starts_with("//")) continue;
        if (rows < 0 && line.starts_with("board")) rows = 0;
        else if (rows >= 0 && rows++ == cell.Y) {
            size_t at = 0;
            for (int x = 0;; ++x) {
                at = line.find_first_not_of(' ', at);
                if (x == cell.X || at == std::string::npos) break;
                at = line.find(' ', at);
            }
            return fmt::format("{}:{}:{}", PathOf(number), lines, at + 1);
        }
    }
    return PathOf(number);
}

// From level 51 on each chapter has two waves.
static std::string KindOf(int number, LevelHardnessType hardness) {
    if (hardness != LevelHardnessType::NORMAL) return EnumName(hardness);
    const int place = (number - 1) % 10 + 1;
    return number > 20 && (place == 1 || (place == 6 && number > 50)) ? "relief" : "normal";
}
Campaign::Band Campaign::BandOf(int number, LevelHardnessType hardness) {
    struct Row {
        int first, last;
        Band band;
    };
    static const std::vector<Row> rows = [] {
        std::vector<Row> rows;
        std::istringstream text(Files::ReadOrFail(bandsFile));
        std::string line;
        std::getline(text, line);                               // first,last,kind,least,most
        for (int number = 2; std::getline(text, line); ++number) {
            std::vector<std::string> cells;
            std::istringstream words(line);
            for (std::string cell; std::getline(words, cell, ',');) cells.push_back(cell);
            auto value = [&](size_t i) {
                auto parsed = i < cells.size() ? TextParser::Int(cells[i]) : std::nullopt;
                if (!parsed) throw Error(fmt::format("{}:{}: a row is first,last,kind,least,most", bandsFile, number));
                return *parsed;
            };
            rows.push_back({value(0), value(1), {cells[2], value(3), value(4)}});
        }
        return rows;
    }();
    const std::string kind = KindOf(number, hardness);
    for (auto& row : rows)                                      // the first that fits
        if (number >= row.first && number <= row.last && TextParser::EqualIgnoringCase(row.band.kind, kind)) return row.band;
    throw Error(fmt::format("{}: no row for a {} level {}", bandsFile, kind, number));
}
