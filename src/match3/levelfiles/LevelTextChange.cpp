// Writes changes to a level into its text, and leaves every other line as its designer wrote it.
#include <set>
#include <sstream>
#include <fmt/format.h>
#include "engine/json/Json.h"
#include "foundation/CollectionUtils.h"
#include "foundation/text/TextParser.h"
#include "match3/levelfiles/LevelText.h"

namespace {

using Signs = std::map<std::string, std::string>;
using Words = std::vector<std::string>;
using Rows = std::vector<Words>;

struct CellChange { // a cell of the board or of a map, and its new text
    int row;
    size_t column;
    std::string text;
};

struct Line {
    std::string text;
    // The setting, the board or the map that the line belongs to: "goal", "board", "walls 2". Empty for blank lines and comments.
    std::string key;
    int row = -1; // index of the row in the board or a map; −1 for all other lines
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
            if (!line.key.empty()) CollectionUtils::AddDistinct(keys, line.key);
        return keys;
    }
    std::vector<Line> Of(const std::string& key) const {
        std::vector<Line> found;
        std::ranges::copy_if(lines, std::back_inserter(found), [&](auto& line) { return line.key == key; });
        return found;
    }
    bool Has(const std::string& key) const { return Contains(lines, key, &Line::key); }
    // Returns the cells of the board or of a map. In a map, the cells can be single characters without spaces between them.
    Rows Cells(const std::string& key) const {
        Rows rows;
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

    bool HasRoomFor(const CellChange& cell) const { return cell.text.size() <= RoomOf(cell.row, cell.column); }

    // Changes only these cells of the board or a map. Returns false if one of them needs a wider column.
    bool SetCells(const std::string& key, const std::vector<CellChange>& changes) {
        if (key == "board" && !std::ranges::all_of(changes, [this](auto& cell) { return HasRoomFor(cell); })) return false;
        for (auto& line : lines)
            for (auto& cell : changes)
                if (line.key == key && line.row == cell.row) key == "board" ? SetWord(line.text, cell) : SetSign(line.text, cell);
        return true;
    }

    // Replaces all lines of a key. A line whose words are the same as before keeps its formatting.
    void Replace(const std::string& key, std::vector<Line> with, const Words& order) {
        for (auto& line : with)
            for (auto& old : lines)
                if (old.key == key && Split(old.text) == Split(line.text)) line.text = old.text;
        auto place = std::ranges::find(lines, key, &Line::key) - lines.begin();
        if (!Has(key)) {
            place = PlaceFor(key, order);
            if (IsPicture(key)) with.insert(with.begin(), Line{});
        } else if (with.empty() && IsPicture(key) && place > 0 && lines[static_cast<size_t>(place) - 1].text.empty()) {
            lines.erase(lines.begin() + --place);
        }
        std::erase_if(lines, [&](auto& line) { return line.key == key; });
        lines.insert(lines.begin() + place, with.begin(), with.end());
    }

private:
    // Returns the index at which the lines of a new key are inserted: after the lines of the keys that precede it in `order`.
    std::ptrdiff_t PlaceFor(const std::string& key, const Words& order) const {
        for (auto before = std::ranges::find(order, key); before != order.begin();) {
            --before;
            auto last = std::find_if(lines.rbegin(), lines.rend(), [&](auto& line) { return line.key == *before; });
            if (last != lines.rend()) return last.base() - lines.begin();
        }
        return std::ranges::find_if(lines, [](auto& line) { return !line.key.empty(); }) - lines.begin();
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
    static void SetSign(std::string& row, const CellChange& cell) { row[row.find_first_not_of(" \t") + cell.column] = cell.text[0]; }
    static void SetWord(std::string& row, const CellChange& cell) {
        const auto starts = Starts(row);
        const size_t start = starts[cell.column];
        const bool isLast = cell.column + 1 == starts.size();
        const size_t end = isLast ? std::min(row.find_first_of(" \t\r", start), row.size()) : starts[cell.column + 1];
        row.replace(start, end - start, isLast ? cell.text : fmt::format("{:<{}}", cell.text, end - start));
    }
    static std::vector<size_t> Starts(const std::string& text) {
        std::vector<size_t> starts;
        for (size_t i = 0; i < std::min(text.find("//"), text.size()); ++i)
            if (!std::isspace(static_cast<unsigned char>(text[i])) && (i == 0 || std::isspace(static_cast<unsigned char>(text[i - 1]))))
                starts.push_back(i);
        return starts;
    }
    std::vector<Line> lines;
};

bool HaveSameWords(const std::vector<Line>& a, const std::vector<Line>& b) {
    auto words = [](const Line& line) { return Split(line.text); };
    return std::ranges::equal(a, b, {}, words, words);
}

bool IsLong(const std::string& cell) { return cell.size() > 2; }

// Adds a sign, which is a letter that replaces a cell's long text in the level file: the text's first letter in lower case, or
// another letter if that one is taken.
void AddSign(Signs& signs, const std::string& cell) {
    if (Contains(signs, cell, &Signs::value_type::second)) return;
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
template<class T> void Embed(T&, int, int, Point) {} // nothing to do, because this member isn't a map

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

// Copies the fields that a level's text doesn't contain, such as the level's number, which is in the file's name.
void CopyIdentity(const LevelStructure& from, LevelStructure& to) {
    to.id = from.id;
    to.LevelId = from.LevelId;
    to.GroupId = from.GroupId;
    to.GroupName = from.GroupName;
    to.MinClientVersion = from.MinClientVersion;
}

// Whether parsing the text returns this record.
bool ReadsAs(const std::string& text, const std::string& file, LevelStructure record) try {
    const LevelStructure read = LevelText::Parse(text, file).record;
    CopyIdentity(read, record);
    PutIntoTextForm(record);
    return JsonHelper::ToJson(read) == JsonHelper::ToJson(record);
} catch (const Error&) {
    return false;
}

// Writes the whole level, without using its earlier text. Throws an error if a level file can't describe everything in the level.
std::string WriteFromScratch(const CampaignLevel& level, const std::string& file, const Signs& signs) {
    const std::string text = LevelText::Write(level, signs);
    LevelText::Parse(text, file);
    if (!ReadsAs(text, file, level.record)) throw Error(file + ": a level file can't describe everything in this level");
    return text;
}
std::string WriteFromScratch(const CampaignLevel& level, const std::string& file) {
    Signs signs;
    for (auto& row : Document(LevelText::Write(level)).Cells("board"))
        for (auto& cell : row)
            if (IsLong(cell)) AddSign(signs, cell);
    return WriteFromScratch(level, file, signs);
}

// Copies into the record each field of `after` that differs from `before`. Returns false if there is none.
bool TakeChanges(LevelStructure& record, LevelStructure before, const LevelStructure& after) {
    CopyIdentity(after, before);
    const JsonValue old = JsonHelper::ToTree(before), next = JsonHelper::ToTree(after);
    if (old == next) return false;
    JsonValue changed = JsonHelper::ToTree(record);
    LevelStructure::EachField(after, [&](FieldKey key, auto&) {
        if (old[key.name] == next[key.name]) return;
        if (const JsonValue* value = next.Find(key.name)) changed[key.name] = *value;
        else changed.Remove(key.name);
    });
    record = JsonHelper::Deserialize<LevelStructure>(changed.ToText());
    return true;
}

bool HaveSameSize(const Rows& a, const Rows& b) { return a.size() == b.size() && a[0].size() == b[0].size(); }

// The cells that differ between two boards or maps of the same size.
std::vector<CellChange> ChangedCells(const Rows& old, const Rows& next) {
    std::vector<CellChange> changes;
    for (size_t y = 0; y < next.size(); ++y)
        for (size_t x = 0; x < next[y].size(); ++x)
            if (old[y][x] != next[y][x]) changes.push_back({static_cast<int>(y), x, next[y][x]});
    return changes;
}

// Signs are short names for the texts of cells. Returns the signs that the document already has, and new ones for cells whose
// text is too long for its column.
Signs SignsFor(const Document& document, const CampaignLevel& old, const CampaignLevel& next) {
    Signs signs;
    for (auto& line : document.Of("sign"))
        if (const Words words = Split(line.text); words.size() > 2) signs[words[1]] = words[2];
    const Rows oldBoard = Document(LevelText::Write(old, signs)).Cells("board");
    const Rows board = Document(LevelText::Write(next, signs)).Cells("board");
    if (HaveSameSize(oldBoard, board)) {
        for (auto& cell : ChangedCells(oldBoard, board))
            if (!document.HasRoomFor(cell)) AddSign(signs, cell.text);
    } else {
        for (auto& row : board)
            for (auto& cell : row)
                if (IsLong(cell)) AddSign(signs, cell);
    }
    return signs;
}

// Changes the lines that differ between the two levels. If their boards have the same size, only the cells that differ are
// changed.
void Edit(Document& document, const CampaignLevel& oldLevel, const CampaignLevel& nextLevel, const Signs& signs) {
    const Document old(LevelText::Write(oldLevel, signs)), next(LevelText::Write(nextLevel, signs));
    const bool hasSameSize = HaveSameSize(old.Cells("board"), next.Cells("board"));
    const Words order = next.Keys();
    Words keys = order;
    std::ranges::copy(old.Keys(), std::back_inserter(keys));
    for (auto& key : keys) {
        const auto lines = next.Of(key);
        if (HaveSameWords(key == "sign" ? document.Of(key) : old.Of(key), lines)) continue;
        const bool hasSameCells = IsPicture(key) && hasSameSize && old.Has(key) && next.Has(key) && document.Has(key);
        if (hasSameCells && document.SetCells(key, ChangedCells(old.Cells(key), next.Cells(key)))) continue;
        document.Replace(key, lines, order);
    }
}

}

std::string LevelText::Change(const std::string& text, const std::string& file, const LevelStructure& before, const LevelStructure& after,
                              Point moved) {
    if (text.empty()) return WriteFromScratch({.record = after}, file);

    const CampaignLevel old = Parse(text, file);
    CampaignLevel next = old;
    next.isDraft = false;
    for (auto& step : next.lesson) MoveStep(step, moved);

    const bool isBoardSmaller = moved.X < 0 || moved.Y < 0 || old.record.GetWidth() + moved.X > after.GetWidth() ||
                                old.record.GetHeight() + moved.Y > after.GetHeight();
    if (isBoardSmaller) {
        next.record = after;
        return WriteFromScratch(next, file);
    }
    next.record = Grown(old.record, after, moved);
    if (!TakeChanges(next.record, Grown(before, after, moved), after)) return text;

    Document document(text);
    const Signs signs = SignsFor(document, old, next);
    Edit(document, old, next, signs);
    const std::string edited = document.Text();
    // If some line has an unusual form that Edit can't change, all of them are written from scratch.
    return ReadsAs(edited, file, next.record) ? edited : WriteFromScratch(next, file, signs);
}
