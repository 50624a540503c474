#include "match3/levelfiles/LevelText.h"
#include <map>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include "engine/files/Files.h"
#include "engine/json/Json.h"
#include "foundation/text/TextParser.h"
#include "match3/board/BoardConstants.h"
#include "match3/pieces/LayerRow.h"

namespace {

struct Word {
    std::string_view text;
    int line = 0, column = 0; // both start at 1
};
using Line = std::vector<Word>;

class Reader {
public:
    Reader(std::string_view text, const std::string& file) : file(file) { Split(text); }

    CampaignLevel Read() {
        record.GroupId = Constants::campaignBundleEventId;
        record.Version = 1;
        record.DiagonalFalling = true;
        const size_t slash = file.find_last_of("/\\");
        record.LevelId = TextParser::Int(file.substr(slash + 1, file.find('.', slash + 1) - slash - 1)).value_or(0);

        for (size_t i = 0; i < lines.size(); ++i) {
            if (lines[i].empty()) continue;
            const Word& key = lines[i][0];
            size_t end = i + 1;
            while (end < lines.size() && !lines[end].empty()) ++end;
            const std::span section(lines.begin() + static_cast<ptrdiff_t>(i) + 1, lines.begin() + static_cast<ptrdiff_t>(end));
            if (key.text == "board") {
                Board(key, section);
                i = end;
            } else if (IsMap(key.text)) {
                Map(lines[i], section);
                i = end;
            } else Setting(lines[i]);
        }
        const Word end{"", std::max(lineCount, 1), 1};
        if (!hasBoard) Fail(end, "there is no board");
        if (record.MovesCount < 1) Fail(end, "a line \"moves 20\" is missing");
        if (!record.BornPoints) TopCellsSpawn();
        try {
            record.Check();
        } catch (const Error& e) {
            throw Error(file + ": " + e.what());
        }
        return std::move(level);
    }

private:
    [[noreturn]] void Fail(const Word& word, const std::string& reason) const {
        const auto cell = word.text.empty() ? cells.end() : cells.find({word.line, word.column});
        const std::string place = cell == cells.end() ? "" : LevelText::NameOf(cell->second) + ": ";
        throw Error(fmt::format("{}:{}:{}: {}{}", file, word.line, word.column, place, reason));
    }

    // Splits the text into lines of words. Blank lines are kept as empty ones, because they end a section; lines with only a comment
    // are left out.
    void Split(std::string_view text) {
        while (!text.empty()) {
            ++lineCount;
            const size_t newline = text.find('\n');
            std::string_view line = text.substr(0, newline);
            text = newline == std::string_view::npos ? std::string_view() : text.substr(newline + 1);
            if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
            const size_t comment = line.find("//");
            const std::string_view whole = line;
            line = line.substr(0, comment);
            Line words;
            for (size_t at = 0; (at = line.find_first_not_of(" \t", at)) != std::string_view::npos;) {
                const size_t end = std::min(line.find_first_of(" \t", at), line.size());
                words.push_back({line.substr(at, end - at), lineCount, static_cast<int>(at) + 1});
                at = end;
            }
            if (words.empty() && comment != std::string_view::npos && whole.find_first_not_of(" \t") == comment) continue;
            lines.push_back(std::move(words));
        }
    }

    // ---- lines

    std::string Rest(const Line& line) const { // everything after the first word, as it was written
        if (line.size() < 2) Fail(line[0], fmt::format("write something after \"{}\"", line[0].text));
        return std::string(line[1].text.data(),
                           static_cast<size_t>(line.back().text.data() + line.back().text.size() - line[1].text.data()));
    }
    const Word& Need(const Line& line, size_t index, const char* what) const {
        if (index < line.size()) return line[index];
        Fail(line.back(), fmt::format("after \"{}\", write {}", line.back().text, what));
    }
    template<class T = int> T Number(const Word& word, T least, T most) const {
        std::optional<double> value = TextParser::Double(word.text);
        const bool isBroken = std::is_integral_v<T> && value && *value != std::floor(*value);
        if (!value || isBroken || *value < static_cast<double>(least) || *value > static_cast<double>(most))
            Fail(word, fmt::format("\"{}\" is no {}number from {} to {}", word.text, isBroken ? "whole " : "", least, most));
        return static_cast<T>(*value);
    }

    void Setting(const Line& line) {
        const std::string_view key = line[0].text;
        if (key == "idea") level.idea = Rest(line);
        else if (key == "motif") level.motif = Rest(line);
        else if (key == "draft") level.isDraft = true;
        else if (key == "moves") record.MovesCount = Number(Need(line, 1, "a number"), 1, LevelText::mostMoves);
        else if (key == "seed") record.Seed = static_cast<uint32_t>(Number<int64_t>(Need(line, 1, "a number"), 0, 4294967295));
        else if (key == "version") record.Version = static_cast<int16_t>(Number(Need(line, 1, "a number"), 0, 32767));
        else if (key == "hardness") Hardness(Need(line, 1, "normal, hard, very_hard or tutor"));
        else if (key == "colours") Colours(line);
        else if (key == "goal") Goal(line);
        else if (key == "spawn") record.ChipTypeSpawnBalance.push_back(Balance(line, "a piece"));
        else if (key == "sack") {
            if (!record.SurprizeChipTypeSpawnBalance) record.SurprizeChipTypeSpawnBalance.emplace();
            record.SurprizeChipTypeSpawnBalance->push_back(Balance(line, "what the sacks can contain"));
        } else if (key == "cover") Cover(line);
        else if (key == "flags") Flags(line);
        else if (key == "lesson") Lesson(line);
        else if (key == "text") level.lessonTexts.push_back(Rest(line));
        else if (key == "sign")
            signs[std::string(Need(line, 1, "a small letter").text)] = Need(line, 2, "the cell that it stands for").text;
        else {
            constexpr std::string_view known =
                "idea, motif, hardness, moves, colours, goal, spawn, cover, sack, flags, lesson, text, seed, version, sign or draft";
            Fail(line[0], fmt::format("\"{}\" is unknown; a line begins with {}, or with board or the name of a map", key, known));
        }
    }
    void Hardness(const Word& word) {
        auto hardness = TextParser::Enum<LevelHardnessType>(word.text);
        if (!hardness) Fail(word, "hardness is normal, hard, very_hard or tutor");
        record.HardnessType = *hardness;
    }
    void Colours(const Line& line) {
        for (size_t i = 1; i < line.size(); ++i) {
            const std::string_view text = line[i].text;
            auto color = LevelText::ColorOf(text[0]);
            if (!color || (text.size() > 1 && text[1] != ':'))
                Fail(line[i], fmt::format("\"{}\" is no colour; {}, with a weight R:0.5", text, LevelText::colorNames));
            const float weight = text.size() > 1 ? Number<float>({text.substr(2), line[i].line, line[i].column + 2}, 0, 1000) : 1;
            record.ChipTypeSpawnBalance.push_back({EnumName(*color), BalanceType::Weights, weight});
        }
    }
    void Goal(const Line& line) {
        const Word& kind = Need(line, 1, "its kind, like ICE");
        auto type = EnumValue<LevelTaskType>("REMOVE_" + std::string(kind.text));
        if (!type) type = EnumValue<LevelTaskType>(kind.text);
        if (!type || kind.text.starts_with("REMOVE_"))
            Fail(kind, fmt::format("there is no goal \"{}\"; docs/levels.md lists them", kind.text));
        LevelTaskData goal{*type};
        auto amount = [&](size_t at) {
            goal.Parameters.Set("amount", std::to_string(Number(Need(line, at, "how many"), 1, LevelText::mostToCollect)));
        };
        size_t used = 2;
        if (*type == LevelTaskType::REMOVE_COLOR) {
            const Word& letter = Need(line, 2, "a colour");
            auto color = letter.text.size() == 1 ? LevelText::ColorOf(letter.text[0]) : std::nullopt;
            if (!color) Fail(letter, LevelText::colorNames);
            amount(3);
            goal.Parameters.Set("color", std::to_string(static_cast<int>(*color)));
            used = 4;
        } else if (*type == LevelTaskType::REMOVE_BONUS) {
            const Word& name = Need(line, 2, "a bonus");
            auto bonus = EnumValue<BonusType>(name.text);
            if (!bonus || *bonus == BonusType::NONE) Fail(name, "bonuses are LINE_H LINE_V BOMB LIGHTNING PLANE BIG_BOMB");
            amount(3);
            goal.Parameters.Set("bonusType", std::to_string(static_cast<int>(*bonus)));
            used = 4;
        } else if (*type == LevelTaskType::REMOVE_HOURGLASS || *type == LevelTaskType::BIRD || *type == LevelTaskType::REMOVE_BONUS_ANY) {
            amount(2);
            used = 3;
        }
        if (line.size() > used)
            Fail(line[used], (used == 2 ? fmt::format("{} counts what is drawn; ", kind.text) : "") + "nothing more belongs here");
        record.LevelTasksData.push_back(std::move(goal));
    }
    // Reads the part of a line after its first word, for example: COGWHEEL 2..4 levels 1:3 2:1
    SpawnBalance<std::string> Balance(const Line& line, const char* what) const {
        SpawnBalance<std::string> balance{std::string(Need(line, 1, what).text)};
        const Word& count = Need(line, 2, "a weight like 0.1, or numbers like 2..4");
        if (const size_t dots = count.text.find(".."); dots != std::string_view::npos) {
            balance.BalanceType = BalanceType::MinMax;
            balance.Val1 = static_cast<float>(Number({count.text.substr(0, dots), count.line, count.column}, 0, 999));
            balance.Val2 =
                static_cast<float>(Number({count.text.substr(dots + 2), count.line, count.column + static_cast<int>(dots) + 2}, 0, 999));
        } else {
            balance.Val1 = Number<float>(count, 0, 1000);
        }
        if (line.size() > 3 && line[3].text != "levels") Fail(line[3], "only something like \"levels 1:3 2:1\" can follow here");
        for (size_t i = 4; i < line.size(); ++i) {
            const size_t colon = line[i].text.find(':');
            if (colon == std::string_view::npos) Fail(line[i], "write each level with its weight, like 1:3");
            balance.LevelByWeight.Set(
                Number({line[i].text.substr(0, colon), line[i].line, line[i].column}, 1, 999),
                Number<float>({line[i].text.substr(colon + 1), line[i].line, line[i].column + static_cast<int>(colon) + 1}, 0, 1000));
        }
        return balance;
    }
    void Cover(const Line& line) {
        auto balance = Balance(line, "a layer");
        auto type = EnumValue<ModifierType>(balance.Id);
        if (!type || *type == ModifierType::NONE) Fail(line[1], fmt::format("there is no layer \"{}\"", balance.Id));
        record.ChipModifierSpawnBalance.push_back({*type, balance.BalanceType, balance.Val1, balance.Val2, balance.LevelByWeight});
    }
    void Flags(const Line& line) {
        record.DiagonalFalling = false;
        for (size_t i = 1; i < line.size(); ++i) {
            const std::string_view flag = line[i].text;
            if (flag == "DiagonalFalling") record.DiagonalFalling = true;
            else if (flag == "BlockingHoles") record.BlockingHoles = true;
            else if (flag == "CreateEmpty") record.CreateEmpty = true;
            else if (flag == "ShuffleSpecials") record.ShuffleSpecials = true;
            else Fail(line[i], "flags are DiagonalFalling BlockingHoles CreateEmpty ShuffleSpecials");
        }
    }
    void Lesson(const Line& line) {
        LessonStep step;
        step.line = line[0].line;
        size_t i = 1;
        for (; i < line.size() && line[i].text != "light"; ++i) step.move += (step.move.empty() ? "" : " ") + std::string(line[i].text);
        if (step.move.empty()) Fail(line[0], "a lesson begins with its move, like swap 3,0 2,0, or with read");
        if (line[1].text == "button" && step.move != "button pick" && step.move != "button hammer" && step.move != "button hand")
            Fail(line[1], "write button pick, button hammer or button hand");
        for (++i; i < line.size(); ++i) {
            if (line[i].text == "goals") {
                step.lightsGoals = true;
                continue;
            }
            const size_t comma = line[i].text.find(',');
            if (comma == std::string_view::npos) Fail(line[i], "write a cell as 2,0, or goals for the cards beside the board");
            step.lit.push_back(
                {Number({line[i].text.substr(0, comma), line[i].line, line[i].column}, 0, 63),
                 Number({line[i].text.substr(comma + 1), line[i].line, line[i].column + static_cast<int>(comma) + 1}, 0, 63)});
        }
        level.lesson.push_back(std::move(step));
    }

    // ---- board and maps

    template<class T> LevelStructure::Cells<T> NewMap() const {
        return LevelStructure::Cells<T>(static_cast<size_t>(width), std::vector<T>(static_cast<size_t>(height)));
    }

    void ExpectOnlyRows(std::span<const Line> rows) const {
        for (const Line& row : rows)
            if (IsMap(row[0].text)) Fail(row[0], fmt::format("write an empty line before \"{}\"", row[0].text));
    }

    void Board(const Word& key, std::span<const Line> rows) {
        ExpectOnlyRows(rows);
        if (hasBoard) Fail(key, "this file already has a board");
        if (rows.empty()) Fail(key, "the board has no rows");
        hasBoard = true;
        width = static_cast<int>(rows[0].size());
        height = static_cast<int>(rows.size());
        record.FieldValues = NewMap<int>();
        record.TypePattern = NewMap<std::optional<ChipTypeStruct>>();
        record.ModifierPattern = NewMap<std::vector<ModifierTypeStruct>>();
        for (size_t y = 0; y < rows.size(); ++y) {
            if (static_cast<int>(rows[y].size()) != width)
                Fail(rows[y].back(), fmt::format("row {} has {} cells, the first one {}", y + 1, rows[y].size(), width));
            for (size_t x = 0; x < rows[y].size(); ++x) {
                const Word& word = rows[y][x];
                cells[{word.line, word.column}] = Point(static_cast<int>(x), static_cast<int>(y));
                auto sign = signs.find(std::string(word.text));
                try {
                    auto cell = LevelText::ParseCell(sign == signs.end() ? word.text : std::string_view(sign->second));
                    record.FieldValues[x][y] = cell.isCell;
                    record.TypePattern[x][y] = std::move(cell.type);
                    record.ModifierPattern[x][y] = std::move(cell.layers);
                    if (!cell.isWater) continue;
                    if (!record.WaterPattern) record.WaterPattern = NewMap<bool>();
                    (*record.WaterPattern)[x][y] = true;
                } catch (const Error& e) {
                    Fail(word, e.what());
                }
            }
        }
    }

    static bool IsMap(std::string_view name) {
        for (std::string_view map :
             {"turf", "ivy", "gold", "walls", "fox", "teleports", "boosters", "jam", "exits", "birds", "quiet", "spawns"})
            if (map == name) return true;
        return false;
    }

    void Map(const Line& header, std::span<const Line> rows) {
        const Word& key = header[0];
        if (!hasBoard) Fail(key, "write this map after the board");
        ExpectOnlyRows(rows);
        if (static_cast<int>(rows.size()) != height) Fail(key, fmt::format("{} rows, the board has {}", rows.size(), height));
        std::map<char, std::vector<Word>> letters; // where each letter appears in a map of gold or teleports
        if (key.text == "spawns") record.BornPoints = NewMap<bool>();
        for (int y = 0; y < height; ++y) {
            const Line& row = rows[static_cast<size_t>(y)];
            if (row.size() != 1 || static_cast<int>(row[0].text.size()) != width)
                Fail(row[0], fmt::format("row {} of this map needs {} characters without spaces", y + 1, width));
            for (int x = 0; x < width; ++x) {
                const char sign = row[0].text[static_cast<size_t>(x)];
                const Word place{row[0].text.substr(static_cast<size_t>(x), 1), row[0].line, row[0].column + x};
                if (sign == '.' || sign == '#' || sign == '~') continue;
                cells[{place.line, place.column}] = {x, y};
                if (key.text == "gold" || key.text == "teleports") letters[sign].push_back(place);
                else Sign(header, place, sign, static_cast<size_t>(x), static_cast<size_t>(y));
            }
        }
        if (key.text == "gold") Gold(letters);
        if (key.text == "teleports") Teleports(letters);
    }
    template<class T> T& In(std::optional<LevelStructure::Cells<T>>& map, size_t x, size_t y) {
        if (!map) map = NewMap<T>();
        return (*map)[x][y];
    }
    void Mark(std::optional<LevelStructure::Cells<bool>>& map, size_t x, size_t y) {
        if (!map) map = NewMap<bool>();
        (*map)[x][y] = true;
    }

    static inline const std::map<std::string_view, std::optional<LevelStructure::Cells<bool>> LevelStructure::*> markMaps{
        {"jam", &LevelStructure::JamPattern},
        {"exits", &LevelStructure::HourGlassExits},
        {"birds", &LevelStructure::BirdBornPoints},
        {"quiet", &LevelStructure::NmPattern},
        {"spawns", &LevelStructure::BornPoints}};

    void Sign(const Line& header, const Word& place, char sign, size_t x, size_t y) {
        const std::string_view map = header[0].text;
        auto need = [&](std::string_view allowed) {
            const size_t index = allowed.find(sign);
            if (index == std::string_view::npos)
                Fail(place, fmt::format("'{}' isn't allowed in the map {}; use . {}", sign, map, fmt::join(allowed, " ")));
            return static_cast<int>(index);
        };
        if (map == "turf") In(record.TilesPattern, x, y) = need("123") + 1;
        else if (map == "ivy") {
            if (need("12") == 1) record.ModifierPattern[x][y].push_back({.Type = ModifierType::IVY});
            In(record.IvyPattern, x, y) = 1;
        } else if (map == "walls") {
            std::optional<WallInfo>& wall = In(record.Walls, x, y);
            if (wall) Fail(place, "this cell already has a wall in another map");
            constexpr int firm = Constants::WallLevelConsiderInfinite;
            wall = WallInfo{header.size() > 1 ? Number(header[1], 1, firm) : firm, static_cast<WallOrientation>(need("_|+"))};
        } else if (map == "fox") In(record.TunerFoxRoad, x, y) = static_cast<FoxDirectionType>(need("^>v<") + 1);
        else if (map == "boosters") Mark(need("+-") == 0 ? record.BonusPlus : record.BonusMinus, x, y);
        else {
            need("x");
            Mark(record.*markMaps.at(map), x, y);
        }
    }

    void Gold(const std::map<char, std::vector<Word>>& letters) {
        static constexpr std::string_view sizes = "1x2 2x1 2x4 4x2 3x6 6x3 4x8 8x4";
        for (auto& [letter, places] : letters) {
            Point from(63, 63), to(0, 0);
            for (auto& place : places) {
                const Point p = cells.at({place.line, place.column});
                from = {std::min(from.X, p.X), std::min(from.Y, p.Y)};
                to = {std::max(to.X, p.X), std::max(to.Y, p.Y)};
            }
            const int w = to.X - from.X + 1, h = to.Y - from.Y + 1;
            if (static_cast<size_t>(w * h) != places.size())
                Fail(places[0], fmt::format("the cells of gold \"{}\" don't form a rectangle", letter));
            if ((" " + std::string(sizes) + " ").find(fmt::format(" {}x{} ", w, h)) == std::string::npos)
                Fail(places[0], fmt::format("gold \"{}\" is {} x {}; sizes are {}", letter, w, h, sizes));
            In(record.undertilePattern, static_cast<size_t>(from.X), static_cast<size_t>(from.Y)) = fmt::format("{}|{}", w, h);
        }
    }
    void Teleports(const std::map<char, std::vector<Word>>& letters) {
        record.Teleports.emplace();
        for (auto& [letter, places] : letters) {
            if (places.size() > 1) Fail(places[1], fmt::format("there is more than one '{}'", letter));
            if (const Point p = cells.at({places[0].line, places[0].column}); !record.GetFieldValue(p.X, p.Y))
                Fail(places[0], fmt::format("the teleport '{}' is in a hole", letter));
            const bool isIn = letter >= 'a' && letter <= 'z';
            auto partner = letters.find(static_cast<char>(letter ^ 32));
            if (partner == letters.end())
                Fail(places[0], fmt::format("the teleport '{}' has no '{}'", letter, static_cast<char>(letter ^ 32)));
            if (isIn)
                record.Teleports->push_back(
                    {cells.at({places[0].line, places[0].column}), cells.at({partner->second[0].line, partner->second[0].column})});
        }
    }
    void TopCellsSpawn() {
        record.BornPoints = NewMap<bool>();
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y)
                if (record.GetFieldValue(x, y) && !record.GetTunerWater(x, y)) {
                    (*record.BornPoints)[static_cast<size_t>(x)][static_cast<size_t>(y)] = true;
                    break;
                }
    }

    const std::string& file;
    std::vector<Line> lines;
    int lineCount = 0;
    CampaignLevel level;
    LevelStructure& record = level.record;
    std::map<std::string, std::string> signs;
    std::map<std::pair<int, int>, Point> cells; // positions on the board by line and column of the file
    bool hasBoard = false;
    int width = 0, height = 0;
};

}

CampaignLevel LevelText::Parse(std::string_view text, const std::string& file) { return Reader(text, file).Read(); }
std::string LevelText::NameOf(Point cell) { return fmt::format("row {}, cell {}", cell.Y + 1, cell.X + 1); }

LevelStructure LevelFile::Read(const std::string& path) {
    const std::string text = Files::ReadOrFail(path);
    const size_t start = text.find_first_not_of(" \t\r\n");
    if (start == std::string::npos || text[start] != '{') return LevelText::Parse(text, path).record;
    try {
        auto level = JsonHelper::Deserialize<LevelStructure>(text);
        level.Check();
        return level;
    } catch (const JsonError& e) {
        throw Error(path + ":" + e.what());
    } catch (const Error& e) {
        throw Error(path + ": " + e.what());
    }
}
