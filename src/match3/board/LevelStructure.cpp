#include "match3/board/LevelStructure.h"
#include <fmt/format.h>
#include "engine/json/JsonRecord.h"
#include "foundation/CommonUtils.h"
#include "match3/board/BoardConstants.h"
#include "match3/pieces/LayerRow.h"

JSON_RECORD(LevelStructure)
JSON_RECORD(std::vector<LevelStructure>)

UndertileObjectData UndertileObjectData::Parse(int x, int y, const std::string& text) {
    const size_t bar = text.find('|');
    if (bar == std::string::npos) throw Error(fmt::format("Can't parse: \"{}\" to a size like 2|4", text));
    return {x, y, CommonUtils::GetInt(text.substr(0, bar)), CommonUtils::GetInt(text.substr(bar + 1))};
}

std::optional<UndertileObjectData> LevelStructure::GetUndertileObjectData(int x, int y) const {
    auto text = At(undertilePattern, x, y);
    if (!text || text->empty()) return std::nullopt;
    return UndertileObjectData::Parse(x, y, *text);
}

bool LevelStructure::NoMatchApplicable(int x, int y) const {
    return NmPattern && (At(NmPattern, x, y) || At(NmPattern, x + 1, y) || At(NmPattern, x - 1, y) || At(NmPattern, x, y + 1) ||
                         At(NmPattern, x, y - 1));
}

int LevelStructure::GetPredefinedChipTypeCount(std::string_view type) const {
    return CountCells([&](int x, int y) {
        auto* there = GetChipType(x, y);
        return there && there->Type == type;
    });
}
int LevelStructure::GetPredefinedChipModifierCount(ModifierType type) const {
    return CountCells([&](int x, int y) { return std::ranges::count(GetModifiers(x, y), type, &ModifierTypeStruct::Type); });
}

LevelStructure LevelStructure::FromLevelServer(std::string_view jsonData, int id, int levelGroupId, std::string levelGroupName,
                                               int levelNum, int16_t version, std::string_view minClientVersion) {
    auto level = JsonHelper::Deserialize<LevelStructure>(jsonData);
    level.GroupId = levelGroupId;
    level.GroupName = std::move(levelGroupName);
    level.Version = version;
    level.id = id;
    level.LevelId = levelNum;
    level.MinClientVersion = ::Version::Parse(minClientVersion);
    level.Check();
    return level;
}

// ---- validation

namespace {

struct Checker {
    const LevelStructure& level;
    const int width = level.GetWidth(), height = level.GetHeight();

    [[noreturn]] static void Fail(std::string_view member, const std::string& reason) {
        throw Error(fmt::format("{}: {}", member, reason));
    }
    [[noreturn]] static void FailAt(std::string_view member, int x, int y, const std::string& reason) {
        throw Error(fmt::format("{}[{}][{}]: {}", member, x, y, reason));
    }

    // A map must be as large as the board. The editor's own size (WidthMax × HeightMax) is accepted for any board, because levels
    // from a level server may contain maps of that size.
    template<class T> void Size(std::string_view member, const LevelStructure::Cells<T>& grid) const {
        const bool isWhole = grid.size() == Constants::WidthMax &&
                             std::ranges::all_of(grid, [](auto& column) { return column.size() == Constants::HeightMax; });
        if (isWhole && width <= Constants::WidthMax && height <= Constants::HeightMax) return;
        if (static_cast<int>(grid.size()) != width) Fail(member, fmt::format("{} columns, the board has {}", grid.size(), width));
        for (size_t x = 0; x < grid.size(); ++x)
            if (static_cast<int>(grid[x].size()) != height)
                throw Error(fmt::format("{}[{}]: {} rows, the board has {}", member, x, grid[x].size(), height));
    }
    template<class T> void Size(std::string_view member, const std::optional<LevelStructure::Cells<T>>& grid) const {
        if (grid) Size(member, *grid);
    }
    template<class T> void Size(std::string_view, const T&) const {} // not a map: there is nothing to check

    template<class E> static void Known(std::string_view member, E value) {
        if (FindEnumName(value).empty()) Fail(member, fmt::format("{} is unknown", static_cast<int>(value)));
    }
    static bool IsColor(std::string_view name) {
        auto color = EnumValue<ChipColor>(name);
        return color && *color != ChipColor::NONE;
    }
    static bool BuildsPiece(std::string_view name) {
        const LayerRow* row = FindPiece(name);
        return IsColor(name) || (row && !row->IsColoured());
    }
    // Accepts any piece as the content of a sack, and also any layer that can cover a piece. Some of them leave the sack empty, see
    // Surprize.cpp.
    static bool BuildsContent(std::string_view name) {
        return BuildsPiece(name) || FindPiece(name) || FindCover(name) || name == "STONE_WITH_CHIP";
    }

    void Pieces() const {
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y) {
                if (auto* type = level.GetChipType(x, y)) {
                    if (!BuildsPiece(type->Type)) FailAt("TypePattern", x, y, fmt::format("there is no piece \"{}\"", type->Type));
                    if (FindEnumName(type->Color).empty()) FailAt("TypePattern", x, y, "unknown colour");
                }
                if (const std::string fault = FaultOf(level.GetModifiers(x, y), level.GetChipType(x, y)); !fault.empty())
                    FailAt("ModifierPattern", x, y, fault);
            }
    }
    // Returns an empty text if the layers are valid.
    static std::string FaultOf(const std::vector<ModifierTypeStruct>& layers, const ChipTypeStruct* piece) {
        for (auto& layer : layers) {
            if (FindEnumName(layer.Type).empty() || FindEnumName(layer.Color).empty())
                return fmt::format("unknown layer {} or colour {}", static_cast<int>(layer.Type), static_cast<int>(layer.Color));
            if (layer.Type == ModifierType::GLASS && layer.Level > 5) return "GLASS has 5 levels";
            const auto first = std::ranges::find(layers, layer.Type, &ModifierTypeStruct::Type);
            if (layer.Type != ModifierType::NONE && &*first != &layer) return EnumName(layer.Type) + " is there twice";
            if (const LayerRow* cover = FindCover(EnumName(layer.Type)); piece && cover && cover->piece == piece->Type)
                return EnumName(layer.Type) + " covers a piece of its own kind";
        }
        return "";
    }

    template<class T> void Balance(std::string_view member, const std::vector<SpawnBalance<T>>& balance) const {
        for (size_t i = 0; i < balance.size(); ++i) {
            auto& entry = balance[i];
            const std::string place = fmt::format("{}[{}]", member, i);
            Content(place, entry.Id);
            if (!std::isfinite(entry.Val1) || !std::isfinite(entry.Val2) || entry.Val1 < 0 || std::max(entry.Val1, entry.Val2) > 1e6f)
                Fail(place, "the weight or number is out of range");
            for (auto& [level, weight] : entry.LevelByWeight) {
                if (!std::isfinite(weight) || weight < 0) Fail(place, fmt::format("a weight of {} for level {}", weight, level));
                if (IsGlass(entry.Id) && level > 5) Fail(place, "GLASS has 5 levels");
            }
            if (entry.BalanceType == BalanceType::MinMax && entry.Val2 < entry.Val1)
                Fail(place, fmt::format("the maximum of {} is less than its minimum", NameOf(entry.Id)));
        }
    }
    static void Content(const std::string& place, ModifierType cover) { Known(place, cover); }
    static void Content(const std::string& place, const std::string& piece) {
        const bool isSack = place.starts_with("Surprize");
        if (!(isSack ? BuildsContent(piece) : BuildsPiece(piece)))
            Fail(place, (isSack ? "a sack can't contain \"" : "there is no piece \"") + piece + "\"");
    }
    static std::string NameOf(ModifierType cover) { return EnumName(cover); }
    static const std::string& NameOf(const std::string& piece) { return piece; }
    static bool IsGlass(ModifierType cover) { return cover == ModifierType::GLASS; }
    static bool IsGlass(const std::string& piece) { return piece == "GLASS"; }

    void Goals() const {
        for (size_t i = 0; i < level.LevelTasksData.size(); ++i) {
            auto& goal = level.LevelTasksData[i];
            const std::string place = fmt::format("LevelTasksData[{}]", i);
            Known(place, goal.Type);
            const bool isColor = goal.Type == LevelTaskType::REMOVE_COLOR, isBonus = goal.Type == LevelTaskType::REMOVE_BONUS;
            auto need = [&](const char* key) -> const std::string& {
                if (auto* value = goal.Parameters.Find(key)) return *value;
                Fail(place, fmt::format("{} has no \"{}\"", EnumName(goal.Type), key));
            };
            if (isColor || isBonus || goal.Type == LevelTaskType::REMOVE_HOURGLASS || goal.Type == LevelTaskType::BIRD ||
                goal.Type == LevelTaskType::REMOVE_BONUS_ANY) {
                if (need("amount") != "NaN" && !TextParser::Int(need("amount")))
                    Fail(place, fmt::format("the amount \"{}\" is no number", need("amount")));
            }
            if (isColor) {
                auto color = TextParser::Enum<ChipColor>(need("color"));
                if (!color || FindEnumName(*color).empty() || *color == ChipColor::NONE)
                    Fail(place, fmt::format("\"{}\" is no colour", need("color")));
            }
            if (isBonus) {
                auto bonus = TextParser::Enum<BonusType>(need("bonusType"));
                if (!bonus || FindEnumName(*bonus).empty() || *bonus == BonusType::NONE)
                    Fail(place, fmt::format("\"{}\" is no bonus", need("bonusType")));
            }
        }
    }
    void Teleports() const {
        if (!level.Teleports) return;
        auto onBoard = [&](Point p) {
            return p.X >= 0 && p.Y >= 0 && p.X < width && p.Y < height && level.GetFieldValue(p.X, p.Y) && !level.GetTunerWater(p.X, p.Y);
        };
        for (size_t i = 0; i < level.Teleports->size(); ++i)
            for (Point end : {(*level.Teleports)[i].In, (*level.Teleports)[i].Out})
                if (!onBoard(end)) Fail(fmt::format("Teleports[{}]", i), "no cell at" + end.ToString());
    }
    void Ground() const {
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y) {
                if (level.TunerFoxRoad && FindEnumName(level.GetTunerFoxRoad(x, y)).empty())
                    FailAt("TunerFoxRoad", x, y, "no such direction");
                if (auto wall = level.GetWallInfo(x, y); wall && FindEnumName(wall->Orientation).empty())
                    FailAt("Walls", x, y, "no such orientation");
                std::optional<UndertileObjectData> gold;
                try {
                    gold = level.GetUndertileObjectData(x, y);
                } catch (const Error& e) {
                    FailAt("undertilePattern", x, y, e.what());
                }
                if (gold && (gold->Width < 1 || gold->Height < 1 || gold->Width > width - x || gold->Height > height - y))
                    FailAt("undertilePattern", x, y, fmt::format("{} extends beyond the board's edge", gold->Serialize()));
            }
    }
};

}

void LevelStructure::Check() const {
    const Checker check{*this};
    if (GetWidth() < 1 || GetHeight() < 1) Checker::Fail("FieldValues", "there is no board");
    if (GetWidth() > 64 || GetHeight() > 64) Checker::Fail("FieldValues", "the board is larger than 64 x 64");
    EachField(*this, [&](FieldKey key, auto& member) { check.Size(key.name, member); });
    check.Pieces();
    check.Balance("ChipTypeSpawnBalance", ChipTypeSpawnBalance);
    check.Balance("ChipModifierSpawnBalance", ChipModifierSpawnBalance);
    if (SurprizeChipTypeSpawnBalance) check.Balance("SurprizeChipTypeSpawnBalance", *SurprizeChipTypeSpawnBalance);
    check.Goals();
    check.Teleports();
    check.Ground();
    Checker::Known("HardnessType", HardnessType);
}
