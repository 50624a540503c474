// Writes changes to a level into its text, and leaves every other line as its designer wrote it.
#include <fmt/format.h>
#include <set>
#include <sstream>
#include "foundation/CollectionUtils.h"
#include "foundation/Json.h"
#include "foundation/TextParser.h"
#include "match3/board/LevelText.h"

namespace {

using Signs = std::map<std::string, std::string>;
using Words = std::vector<std::string>;

struct Line {
    std::string text;
    // The setting, the board or the map that the line belongs to: "goal", "board", "walls 2". Empty for blank lines and comments.
    std::string key;
    int row = -1;                           // index of the row in the board or a map; −1 for all other lines
};

Words Split(const std::string& text) {
    std::istringstream stream(text.substr(0, text.find("//")));
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    return words;
}
bool IsPicture(const std::string& key) {
    static const std::set<std::string, std::less<>> names = {"board",    "turf", "ivy",   "gold",  "walls", "fox",   "teleports",
                                                             "boosters", "jam",  "exits", "birds", "quiet", "spawns"};
    return names.contains(key.substr(0, key.find(' ')));
}

class Document {
public:
    explicit Document(const std::string& text) {
        std::istringstream stream(text);
        std::string picture;
        int row = 0;
        for (std::string line; std::getline(stream, line);) {
            const Words words = Split(line);
            if (words.empty()) {
                if (line.find("//") == std::string::npos) picture.clear();
                lines.push_back({line});
            } else if (!picture.empty()) {
                lines.push_back({line, picture, row++});
            } else if (IsPicture(words[0])) {
                picture = words.size() > 1 ? words[0] + " " + words[1] : words[0];
                row = 0;
                lines.push_back({line, picture});
            } else {
                lines.push_back({line, words[0] == "colours" ? "spawn" : words[0]});
            }
        }
    }
    Words Keys() const {
        Words keys;
        for (auto& line : lines)
            if (!line.key.empty() && !Contains(keys, line.key)) keys.push_back(line.key);
        return keys;
    }
    std::vector<Line> Of(const std::string& key) const {
        std::vector<Line> found;
        std::ranges::copy_if(lines, std::back_inserter(found), [&](auto& line) { return line.key == key; });
        return found;
    }
    std::vector<Words> Cells(const std::string& key) const {        // the cells of the board or a map; those of a map are single signs
        std::vector<Words> rows;
        for (auto& line : Of(key)) {
            if (line.row < 0) continue;
            Words words = Split(line.text);
            if (key != "board" && words.size() == 1) {
                Words signs;
                for (char sign : words[0]) signs.emplace_back(1, sign);
                words = std::move(signs);
            }
            rows.push_back(std::move(words));
        }
        return rows;
    }
    std::string Text() const {
        std::string text;
        for (auto& line : lines) text += line.text + "\n";
        return text;
    }

    // How many characters a cell of the board can have without moving the next column.
    size_t RoomOf(int row, size_t column) const {
        for (auto& line : lines)
            if (line.key == "board" && line.row == row) {
                const auto starts = Starts(line.text);
                if (column + 1 < starts.size()) return starts[column + 1] - starts[column] - 1;
            }
        size_t widest = 0;
        for (auto& words : Cells("board"))
            if (column < words.size()) widest = std::max(widest, words[column].size());
        return widest;
    }
    void SetCell(const std::string& key, int row, size_t column, const std::string& cell) {
        for (auto& line : lines) {
            if (line.key != key || line.row != row) continue;
            if (key != "board") {
                line.text[line.text.find_first_not_of(" \t") + column] = cell[0];
                continue;
            }
            const auto starts = Starts(line.text);
            const bool isLast = column + 1 == starts.size();
            const size_t end = isLast ? std::min(line.text.find_first_of(" \t\r", starts[column]), line.text.size()) : starts[column + 1];
            line.text.replace(starts[column], end - starts[column], isLast ? cell : fmt::format("{:<{}}", cell, end - starts[column]));
        }
    }

    // Replaces all lines of a key. If there are none yet, the new ones follow the lines of the keys before it in `order`. A line
    // whose words are the same as before keeps its formatting.
    void Replace(const std::string& key, std::vector<Line> with, const Words& order) {
        for (auto& line : with)
            for (auto& old : lines)
                if (old.key == key && Split(old.text) == Split(line.text)) line.text = old.text;
        auto isOfKey = [&](const Line& line) { return line.key == key; };
        auto at = std::ranges::find_if(lines, isOfKey);
        if (at == lines.end()) {
            at = std::ranges::find_if(lines, [](auto& line) { return !line.key.empty(); });
            for (auto before = std::ranges::find(order, key); before != order.begin();) {
                --before;
                auto last = std::find_if(lines.rbegin(), lines.rend(), [&](auto& line) { return line.key == *before; });
                if (last == lines.rend()) continue;
                at = last.base();
                break;
            }
            if (IsPicture(key)) with.insert(with.begin(), Line{});
        } else if (with.empty() && IsPicture(key) && at != lines.begin() && std::prev(at)->text.empty()) {
            at = lines.erase(std::prev(at));
        }
        const auto place = at - lines.begin();
        std::erase_if(lines, isOfKey);
        lines.insert(lines.begin() + place, with.begin(), with.end());
    }

private:
    static std::vector<size_t> Starts(const std::string& text) {
        std::vector<size_t> starts;
        for (size_t i = 0; i < std::min(text.find("//"), text.size()); ++i)
            if (!std::isspace(static_cast<unsigned char>(text[i])) && (i == 0 || std::isspace(static_cast<unsigned char>(text[i - 1]))))
                starts.push_back(i);
        return starts;
    }
    std::vector<Line> lines;
};

// Adds a sign for a long cell: the first letter of its name in lower case, or another letter if that one is taken.
void AddSign(Signs& signs, const std::string& cell) {
    if (std::ranges::any_of(signs, [&](auto& sign) { return sign.second == cell; })) return;
    std::string letters(1,
                        static_cast<char>(std::tolower(static_cast<unsigned char>(cell[0] == '?' && cell.size() > 2 ? cell[2] : cell[0]))));
    for (char letter = 'a'; letter <= 'z'; ++letter) letters += letter;
    for (char letter : letters)
        if (std::islower(static_cast<unsigned char>(letter)) && !signs.contains(std::string(1, letter)))
            return void(signs[std::string(1, letter)] = cell);
}

template<class T> void Embed(LevelStructure::Cells<T>& map, int width, int height, Point at) {
    LevelStructure::Cells<T> wider(static_cast<size_t>(width), std::vector<T>(static_cast<size_t>(height)));
    for (size_t x = 0; x < map.size(); ++x)
        for (size_t y = 0; y < map[x].size(); ++y) wider[x + static_cast<size_t>(at.X)][y + static_cast<size_t>(at.Y)] = map[x][y];
    map = std::move(wider);
}
template<class T> void Embed(std::optional<LevelStructure::Cells<T>>& map, int width, int height, Point at) {
    if (map) Embed(*map, width, height, at);
}
template<class T> void Embed(T&, int, int, Point) {}        // not a map

LevelStructure Grown(LevelStructure record, const LevelStructure& to, Point at) {
    LevelStructure::EachField(record, [&](FieldKey, auto& member) { Embed(member, to.GetWidth(), to.GetHeight(), at); });
    if (record.Teleports)
        for (auto& teleport : *record.Teleports) teleport = {teleport.In + at, teleport.Out + at};
    return record;
}
void MoveStep(LessonStep& step, Point by) {
    for (Point& cell : step.lit) cell = cell + by;
    std::string moved;
    for (auto& word : Split(step.move)) {
        int x = 0, y = 0;
        const bool isCell = std::sscanf(word.c_str(), "%d,%d", &x, &y) == 2;
        moved += (moved.empty() ? "" : " ") + (isCell ? fmt::format("{},{}", x + by.X, y + by.Y) : word);
    }
    step.move = moved;
}

// A record can express the same thing in several ways, a text only in one. This puts a record into the text's form: a weight has
// no second number, and the parameters of a goal have a fixed order.
void PutIntoTextForm(LevelStructure& record) {
    auto onlyWeights = [](auto& balance) {
        for (auto& row : balance)
            if (row.BalanceType == BalanceType::Weights) row.Val2 = 0;
    };
    onlyWeights(record.ChipTypeSpawnBalance);
    if (record.SurprizeChipTypeSpawnBalance) onlyWeights(*record.SurprizeChipTypeSpawnBalance);
    for (auto& goal : record.LevelTasksData) {
        const auto words = std::exchange(goal.Parameters, {});
        auto normalize = [&](const char* key, auto read) {
            if (auto* word = words.Find(key))
                if (const auto value = read(*word)) goal.Parameters.Set(key, std::to_string(static_cast<int>(*value)));
        };
        normalize("amount", TextParser::Int);
        normalize("color", TextParser::Enum<ChipColor>);
        normalize("bonusType", TextParser::Enum<BonusType>);
    }
}

// Whether parsing the text returns this record. The level's identity is left out, because it comes from the file's name and place.
bool ReadsAs(const std::string& text, const std::string& file, LevelStructure record) try {
    const LevelStructure read = LevelText::Parse(text, file).record;
    record.id = read.id, record.LevelId = read.LevelId, record.GroupId = read.GroupId, record.GroupName = read.GroupName,
    record.MinClientVersion = read.MinClientVersion;
    PutIntoTextForm(record);
    return JsonHelper::ToJson(read) == JsonHelper::ToJson(record);
} catch (const Error&) {
    return false;
}

}

std::string LevelText::Change(const std::string& text, const std::string& file, const LevelStructure& before, const LevelStructure& after,
                              Point moved) {
    auto checked = [&](const std::string& written, const LevelStructure& record) {
        Parse(written, file);                           // throws an error that says what is wrong
        if (!ReadsAs(written, file, record)) throw Error(file + ": a level file can't describe everything in this level");
        return written;
    };
    auto writeWhole = [&](const CampaignLevel& level) {
        Signs signs;
        for (auto& row : Document(Write(level)).Cells("board"))
            for (auto& cell : row)
                if (cell.size() > 2) AddSign(signs, cell);
        return checked(Write(level, signs), level.record);
    };
    if (text.empty()) return writeWhole({.record = after});

    const CampaignLevel now = Parse(text, file);
    CampaignLevel next = now;
    const bool hasRoom = moved.X >= 0 && moved.Y >= 0 && now.record.GetWidth() + moved.X <= after.GetWidth() &&
                         now.record.GetHeight() + moved.Y <= after.GetHeight();
    if (!hasRoom) {                                     // the new board is smaller: write everything from scratch
        next.record = after;
        next.isDraft = false;
        for (auto& step : next.lesson) MoveStep(step, moved);
        return writeWhole(next);
    }
    next.record = Grown(now.record, after, moved);
    const JsonValue old = JsonHelper::ToTree(Grown(before, after, moved)), drawn = JsonHelper::ToTree(after);
    JsonValue record = JsonHelper::ToTree(next.record);
    bool isChanged = false;
    LevelStructure::EachField(after, [&](FieldKey key, auto&) {
        for (std::string_view identity : {"id", "LevelId", "GroupId", "GroupName", "MinClientVersion"})
            if (key.name == identity) return;
        if (old[key.name] == drawn[key.name]) return;
        isChanged = true;
        if (const JsonValue* value = drawn.Find(key.name)) record[key.name] = *value;
        else record.Remove(key.name);
    });
    if (!isChanged) return text;
    next.record = JsonHelper::Deserialize<LevelStructure>(record.ToText());
    next.isDraft = false;
    if (moved != Point())
        for (auto& step : next.lesson) MoveStep(step, moved);

    Document document(text);
    Signs signs;
    for (auto& line : document.Of("sign"))
        if (const Words words = Split(line.text); words.size() > 2) signs[words[1]] = words[2];
    const std::vector<Words> were = Document(Write(now, signs)).Cells("board"), are = Document(Write(next, signs)).Cells("board");
    const bool hasGrown = were.size() != are.size() || were[0].size() != are[0].size();
    for (size_t y = 0; y < are.size(); ++y)
        for (size_t x = 0; x < are[y].size(); ++x)
            if (hasGrown ? are[y][x].size() > 2 : were[y][x] != are[y][x] && are[y][x].size() > document.RoomOf(static_cast<int>(y), x))
                AddSign(signs, are[y][x]);

    const Document written(Write(now, signs)), wanted(Write(next, signs));
    const Words order = wanted.Keys();
    Words keys = order;
    std::ranges::copy(written.Keys(), std::back_inserter(keys));
    for (auto& key : keys) {
        const auto from = key == "sign" ? document.Of(key) : written.Of(key), to = wanted.Of(key);
        if (std::ranges::equal(from, to, {}, [](auto& line) { return Split(line.text); }, [](auto& line) { return Split(line.text); }))
            continue;
        if (!IsPicture(key) || hasGrown || from.empty() || to.empty() || document.Of(key).empty()) {
            document.Replace(key, to, order);
            continue;
        }
        const auto old = written.Cells(key), cells = wanted.Cells(key);
        auto everyChange = [&](auto does) {
            for (size_t y = 0; y < cells.size(); ++y)
                for (size_t x = 0; x < cells[y].size(); ++x)
                    if (old[y][x] != cells[y][x] && !does(static_cast<int>(y), x, cells[y][x])) return false;
            return true;
        };
        // A long cell has no sign if all letters are taken. Then the columns must become wider.
        const bool fits =
            key != "board" || everyChange([&](int y, size_t x, const std::string& cell) { return cell.size() <= document.RoomOf(y, x); });
        if (fits) everyChange([&](int y, size_t x, const std::string& cell) { return document.SetCell(key, y, x, cell), true; });
        else document.Replace(key, to, order);
    }
    const std::string result = document.Text();
    if (ReadsAs(result, file, next.record)) return result;
    // Some line has an unusual form that this code can't change: write all of them from scratch.
    return checked(Write(next, signs), next.record);
}
