#include "tools/levels/Campaign.h"
#include <sstream>
#include <fmt/format.h>
#include "engine/files/Files.h"
#include "foundation/text/Csv.h"
#include "foundation/text/TextParser.h"

Campaign::Range Campaign::Range::Parse(const std::string& words) {
    const size_t dash = words.find('-');
    auto first = TextParser::Int(words.substr(0, dash)), last = dash == std::string::npos ? first : TextParser::Int(words.substr(dash + 1));
    if (!first || !last || *first < 1 || *last < *first || *last > AppLevelsMeta::levelNum)
        throw Error(fmt::format("\"{}\" is neither a level nor a range; write 61 or 61-70, up to {}", words, AppLevelsMeta::levelNum));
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

namespace {

// The content of bands.csv: how often the casual bot should win a level, and which levels are hard. A band is a range in percent,
// such as 62-78; between two rows, it is interpolated. A rhythm has a character for each of a chapter's ten levels: "." normal,
// "h" hard, "v" very hard. It applies to the levels after its row's level.
struct Slope {
    struct Row {
        int level;
        std::map<std::string, std::pair<int, int>> bands; // kind of level, for example "easy" → its band
        std::vector<std::string> rhythms;                 // used in turn, one for each chapter
    };
    std::vector<Row> rows;

    Slope() {
        const auto table = CsvParser::Parse(Files::ReadOrFail(Campaign::bandsFile));
        for (size_t line = 1; line < table.size(); ++line) {
            try {
                rows.push_back(ReadRow(table[0], table[line]));
            } catch (const Error& error) {
                throw Error(fmt::format("{}:{}: {}", Campaign::bandsFile, line + 1, error.what()));
            }
        }
    }
    static Row ReadRow(const CsvParser::Record& heads, const CsvParser::Record& cells) {
        const auto level = TextParser::Int(cells[0]);
        if (!level || cells.size() > heads.size()) throw Error("a row needs a level, and must not be longer than the heading");
        Row row{*level};
        for (size_t i = 1; i < cells.size(); ++i) {
            if (cells[i].empty()) continue;
            if (heads[i] == "rhythms") row.rhythms = ReadRhythms(cells[i]);
            else row.bands[heads[i]] = ReadBand(cells[i]);
        }
        return row;
    }
    static std::vector<std::string> ReadRhythms(const std::string& cell) {
        std::vector<std::string> rhythms;
        std::istringstream words(cell);
        for (std::string rhythm; words >> rhythm;) {
            if (rhythm.size() != 10 || rhythm.find_first_not_of(".hv") != std::string::npos)
                throw Error("a rhythm has ten characters, each of them . h or v");
            rhythms.push_back(rhythm);
        }
        return rhythms;
    }
    static std::pair<int, int> ReadBand(const std::string& cell) {
        const size_t dash = cell.find('-');
        const auto least = TextParser::Int(cell.substr(0, dash)),
                   most = dash == std::string::npos ? least : TextParser::Int(cell.substr(dash + 1));
        if (!least || !most) throw Error(fmt::format("\"{}\" is no band; write 62-78", cell));
        return {*least, *most};
    }
    Campaign::Band BandOf(int number, const std::string& kind) const {
        const Row *before = nullptr, *after = nullptr;
        for (auto& row : rows) {
            if (!row.bands.contains(kind)) continue;
            if (row.level <= number) before = &row;
            else if (!after) after = &row;
        }
        if (!before)
            throw Error(fmt::format("{}: no row says how often {} levels should be won at level {}", Campaign::bandsFile, kind, number));
        if (!after) after = before;
        const auto [least, most] = before->bands.at(kind);
        const auto [nextLeast, nextMost] = after->bands.at(kind);
        auto slide = [&](int from, int to) {
            return from + (to - from) * (number - before->level) / std::max(1, after->level - before->level);
        };
        return {kind, slide(least, nextLeast), slide(most, nextMost)};
    }
    char SignOf(int number) const {
        char sign = '.';
        for (auto& row : rows)
            if (row.level < number && !row.rhythms.empty())
                sign = row.rhythms[static_cast<size_t>((number - 1) / 10 - row.level / 10) % row.rhythms.size()]
                                  [static_cast<size_t>(number - 1) % 10];
        return sign;
    }
    static const Slope& Get() {
        static const Slope slope;
        return slope;
    }
};

bool HasLesson(int number) { return Campaign::Has(number) && !Campaign::Read(number).lesson.empty(); }

}

LevelHardnessType Campaign::HardnessOf(int number) {
    char sign = Slope::Get().SignOf(number);
    if (sign != '.' && HasLesson(number)) sign = '.';
    else if (sign == '.' && number < AppLevelsMeta::levelNum)
        if (const char next = Slope::Get().SignOf(number + 1); next != '.' && HasLesson(number + 1)) sign = next;
    return sign == 'v' ? LevelHardnessType::VERY_HARD : sign == 'h' ? LevelHardnessType::HARD : LevelHardnessType::NORMAL;
}

std::string Campaign::NameOf(LevelHardnessType hardness) {
    std::string name = EnumName(hardness);
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return name;
}

// A normal level after a hard one counts as easy, so that players can relax.
Campaign::Band Campaign::BandOf(int number, LevelHardnessType hardness) {
    std::string kind = NameOf(hardness);
    if (hardness == LevelHardnessType::NORMAL && number > 1 && HardnessOf(number - 1) != LevelHardnessType::NORMAL) kind = "easy";
    return Slope::Get().BandOf(number, kind);
}
