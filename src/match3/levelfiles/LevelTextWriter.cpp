#include <fmt/format.h>
#include <fmt/ranges.h>
#include "foundation/text/TextParser.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/pieces/LayerRow.h"

namespace {

char LetterOf(ChipColor color) { return color == ChipColor::NONE ? '?' : LevelText::colorLetters[static_cast<size_t>(color)]; }
std::string Lower(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

class Writer {
public:
    Writer(const CampaignLevel& level, const std::map<std::string, std::string>& signs) : level(level), signs(signs) {}

    std::string Text() {
        if (level.isDraft) text += "draft\n";
        if (!level.idea.empty()) Line("idea", level.idea);
        if (!level.motif.empty()) Line("motif", level.motif);
        Line("hardness", Lower(EnumName(record.HardnessType)));
        Line("moves", std::to_string(record.MovesCount));
        if (record.Seed) Line("seed", std::to_string(record.Seed));
        if (record.Version != 1) Line("version", std::to_string(record.Version));
        Balances();
        for (auto& goal : record.LevelTasksData) Line("goal", GoalText(goal));
        Flags();
        for (auto& step : level.lesson) {
            std::string words = step.move + (step.lit.empty() && !step.lightsGoals ? "" : "  light") + (step.lightsGoals ? " goals" : "");
            for (Point p : step.lit) words += fmt::format(" {},{}", p.X, p.Y);
            Line("lesson", words);
        }
        for (auto& key : level.lessonTexts) Line("text", key);
        for (auto& [sign, meaning] : signs) Line("sign", sign + " " + meaning);
        Board();
        Maps();
        return std::move(text);
    }

private:
    void Line(std::string_view key, std::string_view rest) { text += fmt::format("{:<9} {}\n", key, rest); }

    // ---- lines

    template<class T> static std::string BalanceText(std::string_view name, const SpawnBalance<T>& balance) {
        std::string words(name);
        words += balance.BalanceType == BalanceType::MinMax ? fmt::format(" {}..{}", balance.Val1, balance.Val2)
                                                            : fmt::format(" {}", balance.Val1);
        if (!balance.LevelByWeight.empty()) words += " levels";
        for (auto& [itsLevel, weight] : balance.LevelByWeight) words += fmt::format(" {}:{}", itsLevel, weight);
        return words;
    }
    void Balances() {
        std::string colours;
        auto flush = [&] {
            if (!colours.empty()) Line("colours", std::exchange(colours, {}));
        };
        for (auto& balance : record.ChipTypeSpawnBalance) {
            auto color = EnumValue<ChipColor>(balance.Id);
            if (color && balance.BalanceType == BalanceType::Weights && balance.LevelByWeight.empty()) {
                colours += (colours.empty() ? "" : " ") + std::string(1, LetterOf(*color)) +
                           (balance.Val1 == 1 ? "" : fmt::format(":{}", balance.Val1));
            } else {
                flush();
                Line("spawn", BalanceText(balance.Id, balance));
            }
        }
        flush();
        for (auto& balance : record.ChipModifierSpawnBalance) Line("cover", BalanceText(EnumName(balance.Id), balance));
        if (record.SurprizeChipTypeSpawnBalance)
            for (auto& balance : *record.SurprizeChipTypeSpawnBalance) Line("sack", BalanceText(balance.Id, balance));
    }
    static std::string GoalText(const LevelTaskData& goal) {
        std::string words = EnumName(goal.Type), amount;
        if (words.starts_with("REMOVE_")) words = words.substr(7);
        for (auto& [key, value] : goal.Parameters) {
            if (key == "amount") amount = " " + value;
            if (key == "color") words += fmt::format(" {}", LetterOf(TextParser::Enum<ChipColor>(value).value_or(ChipColor::RED)));
            if (key == "bonusType") words += " " + EnumName(TextParser::Enum<BonusType>(value).value_or(BonusType::LINE_H));
        }
        return words + amount;
    }
    void Flags() {
        std::vector<std::string_view> flags;
        if (record.DiagonalFalling) flags.push_back("DiagonalFalling");
        if (record.BlockingHoles) flags.push_back("BlockingHoles");
        if (record.CreateEmpty) flags.push_back("CreateEmpty");
        if (record.ShuffleSpecials) flags.push_back("ShuffleSpecials");
        if (flags.empty()) text += "flags\n";
        else if (flags.size() > 1 || !record.DiagonalFalling) Line("flags", fmt::format("{}", fmt::join(flags, " ")));
    }

    // ---- board and maps

    bool HasIvyCover(int x, int y) const { // ivy covers the piece, too: the map "ivy" shows this as a 2
        auto& layers = record.GetModifiers(x, y);
        return record.GetTunerIvy(x, y) > 0 && !layers.empty() && layers.back().Type == ModifierType::IVY;
    }
    std::string CellText(int x, int y) const {
        if (record.GetTunerWater(x, y)) return "~";
        if (!record.GetFieldValue(x, y)) return "#";
        auto layers = record.GetModifiers(x, y);
        if (HasIvyCover(x, y)) layers.pop_back();
        const ChipTypeStruct* type = record.GetChipType(x, y);
        auto color = type ? EnumValue<ChipColor>(type->Type) : std::nullopt;
        std::string cell = color ? std::string(1, LetterOf(*color)) : "?";
        auto special = std::ranges::find_if(layers, [](auto& layer) {
            const LayerRow* row = FindPiece(EnumName(layer.Type));
            return row && (row->traits & Trait::Coloured) == Trait::Coloured;
        });
        if (special != layers.end()) {
            cell =
                fmt::format("{}:{}", EnumName(special->Type), special->Type == ModifierType::SURPRIZE ? LetterOf(special->Color) : cell[0]);
            layers.erase(special);
        } else if (type && !color) {
            cell = type->Type + (type->Level > 0 ? std::to_string(type->Level) : "") +
                   (type->Color == ChipColor::NONE ? "" : fmt::format(":{}", LetterOf(type->Color)));
        }
        for (auto& layer : layers) {
            cell += "+" + EnumName(layer.Type);
            if (layer.Type != ModifierType::IVY || layer.Level > 0) cell += std::to_string(layer.Level);
            if (layer.Mirror.value_or(false)) cell += "m";
            if (layer.Color != ChipColor::NONE) cell += fmt::format(":{}", LetterOf(layer.Color));
        }
        for (auto& [sign, meaning] : signs)
            if (meaning == cell) return sign;
        return cell;
    }
    void Board() {
        std::vector<size_t> widths(static_cast<size_t>(record.GetWidth()));
        for (int x = 0; x < record.GetWidth(); ++x)
            for (int y = 0; y < record.GetHeight(); ++y)
                widths[static_cast<size_t>(x)] = std::max(widths[static_cast<size_t>(x)], CellText(x, y).size());
        text += "\nboard\n";
        for (int y = 0; y < record.GetHeight(); ++y) {
            std::string line;
            for (int x = 0; x < record.GetWidth(); ++x) line += fmt::format("{:<{}} ", CellText(x, y), widths[static_cast<size_t>(x)]);
            text += line.substr(0, line.find_last_not_of(' ') + 1) + "\n";
        }
    }

    // Adds a map of signs, one for each cell. A map without any sign is left out, unless `isNeeded` is set.
    template<class F> void Map(const std::string& name, F signAt, bool isNeeded = false) {
        std::string rows;
        for (int y = 0; y < record.GetHeight(); ++y) {
            for (int x = 0; x < record.GetWidth(); ++x) {
                const char sign = signAt(x, y);
                isNeeded |= sign != '.';
                rows += sign != '.' ? sign : record.GetTunerWater(x, y) ? '~' : record.GetFieldValue(x, y) ? '.' : '#';
            }
            rows += '\n';
        }
        if (isNeeded) text += "\n" + name + "\n" + rows;
    }
    void Marks(const char* name, const std::optional<LevelStructure::Cells<bool>>& map, bool isNeeded = false) {
        if (map) Map(name, [&](int x, int y) { return (*map)[static_cast<size_t>(x)][static_cast<size_t>(y)] ? 'x' : '.'; }, isNeeded);
    }
    void Maps() {
        Map("turf", [&](int x, int y) { return record.GetTunerTile(x, y) ? static_cast<char>('0' + record.GetTunerTile(x, y)) : '.'; });
        Map("ivy", [&](int x, int y) { return record.GetTunerIvy(x, y) == 0 ? '.' : HasIvyCover(x, y) ? '2' : '1'; });
        Gold();
        Walls();
        Map("fox", [&](int x, int y) { return ".^>v<"[static_cast<size_t>(record.GetTunerFoxRoad(x, y))]; });
        if (record.Teleports)
            Map("teleports", [&](int x, int y) {
                for (size_t i = 0; i < record.Teleports->size(); ++i) {
                    if ((*record.Teleports)[i].In == Point(x, y)) return static_cast<char>('a' + i);
                    if ((*record.Teleports)[i].Out == Point(x, y)) return static_cast<char>('A' + i);
                }
                return '.';
            });
        Map("boosters", [&](int x, int y) { return record.HasBonusPlus(x, y) ? '+' : record.HasBonusMinus(x, y) ? '-' : '.'; });
        Marks("jam", record.JamPattern);
        Marks("exits", record.HourGlassExits);
        Marks("birds", record.BirdBornPoints);
        Marks("quiet", record.NmPattern);
        if (record.BornPoints && !SpawnsAreTops()) Marks("spawns", record.BornPoints, true);
    }
    void Gold() {
        PointGrid<char> bars(record.GetWidth(), record.GetHeight(), '.');
        char letter = 'a';
        for (int y = 0; y < record.GetHeight(); ++y)
            for (int x = 0; x < record.GetWidth(); ++x)
                if (auto gold = record.GetUndertileObjectData(x, y)) {
                    for (int dx = 0; dx < gold->Width; ++dx)
                        for (int dy = 0; dy < gold->Height; ++dy) bars[{x + dx, y + dy}] = letter;
                    letter = letter == 'z' ? 'A' : static_cast<char>(letter + 1);
                }
        Map("gold", [&](int x, int y) { return bars[{x, y}]; });
    }
    void Walls() {
        std::map<int, bool> strengths;
        for (int x = 0; x < record.GetWidth(); ++x)
            for (int y = 0; y < record.GetHeight(); ++y)
                if (auto wall = record.GetWallInfo(x, y)) strengths[wall->Level] = true;
        for (auto& [strength, is] : strengths)
            Map(strength == Constants::WallLevelConsiderInfinite ? "walls" : fmt::format("walls {}", strength), [&](int x, int y) {
                auto wall = record.GetWallInfo(x, y);
                return wall && wall->Level == strength ? "_|+"[static_cast<size_t>(wall->Orientation)] : '.';
            });
    }
    bool SpawnsAreTops() const {
        for (int x = 0; x < record.GetWidth(); ++x) {
            bool isTop = true;
            for (int y = 0; y < record.GetHeight(); ++y) {
                const bool isCell = record.GetFieldValue(x, y) && !record.GetTunerWater(x, y);
                if ((*record.BornPoints)[static_cast<size_t>(x)][static_cast<size_t>(y)] != (isCell && isTop)) return false;
                if (isCell) isTop = false;
            }
        }
        return true;
    }

    const CampaignLevel& level;
    const LevelStructure& record = level.record;
    const std::map<std::string, std::string>& signs;
    std::string text;
};

}

std::string LevelText::Write(const CampaignLevel& level, const std::map<std::string, std::string>& signs) {
    return Writer(level, signs).Text();
}
