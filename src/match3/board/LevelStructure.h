#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/json/OrderedMap.h"
#include "foundation/GameEnums.h"
#include "foundation/Version.h"
#include "match3/board/Point.h"

// A level as its designer drew it. It never changes after loading; LevelText.h describes the text format.

enum class FoxDirectionType { NONE, TOP, RIGHT, DOWN, LEFT }; // the direction in which the road leaves a cell
ENUM_NAMES(FoxDirectionType, NONE, TOP, RIGHT, DOWN, LEFT)
enum class WallOrientation { HORIZONTAL, VERTICAL, BOTH }; // the wall is below the cell, right of it, or both
ENUM_NAMES(WallOrientation, HORIZONTAL, VERTICAL, BOTH)
enum class BalanceType { Weights, MinMax };
ENUM_NAMES(BalanceType, Weights, MinMax)

struct ChipTypeStruct { // a piece; Type names a colour, a bonus or a member of ChipTypes
    std::string Type;
    int Level = 0;
    ChipColor Color = ChipColor::NONE;
    FIELDS(Type, Level, Color)
    friend bool operator==(const ChipTypeStruct&, const ChipTypeStruct&) = default;
};
struct ModifierTypeStruct { // a layer on a piece
    ModifierType Type = ModifierType::NONE;
    int Level = 0;
    std::optional<bool> Mirror;
    ChipColor Color = ChipColor::NONE;
    FIELDS(Type, Level, Mirror, Color)
    friend bool operator==(const ModifierTypeStruct&, const ModifierTypeStruct&) = default;
};
struct WallInfo {
    int Level = 0;
    WallOrientation Orientation = WallOrientation::HORIZONTAL;
    FIELDS(Level, Orientation)
    friend bool operator==(const WallInfo&, const WallInfo&) = default;
};
struct TeleportData {
    Point In, Out;
    FIELDS(In, Out)
    friend bool operator==(const TeleportData&, const TeleportData&) = default;
};
struct LevelTaskData { // a goal; the keys of Parameters are "amount", "color" and "bonusType"
    LevelTaskType Type = LevelTaskType::REMOVE_ICE;
    PairMap<std::string, std::string> Parameters;
    FIELDS(Type, Parameters)
    friend bool operator==(const LevelTaskData&, const LevelTaskData&) = default;
};
// How often a kind of piece or layer appears. Weights: Val1 is its weight. MinMax: there are Val1 to Val2 of them on the board.
template<class T> struct SpawnBalance {
    T Id{};
    ::BalanceType BalanceType = ::BalanceType::Weights;
    float Val1 = 0, Val2 = 0;
    PairMap<int, float> LevelByWeight; // the strength (Level) of a new one is chosen by these weights
    FIELDS(Id, BalanceType, Val1, Val2, LevelByWeight)
    friend bool operator==(const SpawnBalance&, const SpawnBalance&) = default;
};
struct UndertileObjectData { // a gold bar under tiles
    int X = 0, Y = 0, Width = 0, Height = 0;
    static UndertileObjectData Parse(int x, int y, const std::string& text); // text: "2|4", width and height
    std::string Serialize() const { return std::to_string(Width) + "|" + std::to_string(Height); }
};

class LevelStructure {
public:
    template<class T> using Cells = std::vector<std::vector<T>>; // [x][y]

    int id = 0, LevelId = 0;
    int16_t Version = 0;
    int GroupId = 0;
    std::optional<std::string> GroupName;
    std::optional<::Version> MinClientVersion;
    uint32_t Seed = 0; // 0: taken from the clock
    Cells<int> FieldValues;
    Cells<std::optional<ChipTypeStruct>> TypePattern;
    Cells<std::vector<ModifierTypeStruct>> ModifierPattern;
    std::optional<Cells<int>> TilesPattern;
    std::optional<Cells<FoxDirectionType>> TunerFoxRoad;
    std::optional<Cells<std::optional<std::string>>> undertilePattern;
    std::optional<Cells<std::optional<WallInfo>>> Walls;
    std::vector<LevelTaskData> LevelTasksData;
    std::vector<SpawnBalance<std::string>> ChipTypeSpawnBalance;
    std::vector<SpawnBalance<ModifierType>> ChipModifierSpawnBalance;
    std::optional<std::vector<SpawnBalance<std::string>>> SurprizeChipTypeSpawnBalance;
    int MovesCount = 0;
    bool CreateEmpty = false, BlockingHoles = false, ShuffleSpecials = false, DiagonalFalling = false;
    Point CharginMechanismPosition = Point::NaN();
    int CharginMechanismMax = 0, CharginMechanismColor = 0;
    std::optional<Cells<bool>> JamPattern;
    std::optional<Cells<int>> IvyPattern;
    std::optional<Cells<bool>> WaterPattern, NmPattern, BonusPlus, BonusMinus, BornPoints, HourGlassExits;
    std::optional<std::vector<TeleportData>> Teleports;
    std::optional<Cells<bool>> BirdBornPoints;
    LevelHardnessType HardnessType = LevelHardnessType::NORMAL;

    FIELDS(id, LevelId, Version, GroupId, GroupName, MinClientVersion, Seed, FieldValues, TypePattern, ModifierPattern, TilesPattern,
           TunerFoxRoad, undertilePattern, Walls, LevelTasksData, ChipTypeSpawnBalance, ChipModifierSpawnBalance,
           SurprizeChipTypeSpawnBalance, MovesCount, CreateEmpty, BlockingHoles, ShuffleSpecials, DiagonalFalling, CharginMechanismPosition,
           CharginMechanismMax, CharginMechanismColor, JamPattern, IvyPattern, WaterPattern, NmPattern, BonusPlus, BonusMinus, BornPoints,
           HourGlassExits, Teleports, BirdBornPoints, HardnessType)

    // Throws an error that says what is wrong and where: wrong sizes, unknown names, positions off the board.
    void Check() const;

    int GetWidth() const { return static_cast<int>(FieldValues.size()); }
    int GetHeight() const { return FieldValues.empty() ? 0 : static_cast<int>(FieldValues[0].size()); }
    bool GetFieldValue(int x, int y) const { return FieldValues[Index(x)][Index(y)] > 0; }
    const ChipTypeStruct* GetChipType(int x, int y) const {
        auto& type = TypePattern[Index(x)][Index(y)];
        return type ? &*type : nullptr;
    }
    const std::vector<ModifierTypeStruct>& GetModifiers(int x, int y) const { return ModifierPattern[Index(x)][Index(y)]; }
    std::optional<WallInfo> GetWallInfo(int x, int y) const { return At(Walls, x, y); }
    FoxDirectionType GetTunerFoxRoad(int x, int y) const { return At(TunerFoxRoad, x, y); }
    int GetTunerTile(int x, int y) const { return At(TilesPattern, x, y); }
    bool GetTunerWater(int x, int y) const { return At(WaterPattern, x, y); }
    int GetTunerIvy(int x, int y) const { return At(IvyPattern, x, y); }
    bool HasJam(int x, int y) const { return At(JamPattern, x, y); }
    bool HasBonusPlus(int x, int y) const { return At(BonusPlus, x, y); }
    bool HasBonusMinus(int x, int y) const { return At(BonusMinus, x, y); }
    bool NoMatchApplicable(int x, int y) const; // true in a no-move zone and beside one
    std::optional<UndertileObjectData> GetUndertileObjectData(int x, int y) const;
    bool IsChargingMechanismExists() const { return !CharginMechanismPosition.IsNaN(); }
    Point GetChargingMechanismPosition() const { // x and y are swapped in the file
        return {CharginMechanismPosition.Y, CharginMechanismPosition.X};
    }

    int GetPredefinedChipTypeCount(std::string_view type) const;
    int GetPredefinedChipModifierCount(ModifierType type) const;
    template<class Predicate> int CountCells(Predicate&& test) const { // tests every position, holes included
        int count = 0;
        for (int x = 0; x < GetWidth(); ++x)
            for (int y = 0; y < GetHeight(); ++y) count += static_cast<int>(test(x, y));
        return count;
    }

    // A level from the level server, which stores id, group, number and versions outside the JSON.
    static LevelStructure FromLevelServer(std::string_view jsonData, int id, int levelGroupId, std::string levelGroupName, int levelNum,
                                          int16_t version, std::string_view minClientVersion);

private:
    static size_t Index(int i) { return static_cast<size_t>(i); }
    template<class T> static T At(const std::optional<Cells<T>>& grid, int x, int y) {
        if (!grid || x < 0 || y < 0 || Index(x) >= grid->size() || Index(y) >= (*grid)[Index(x)].size()) return T();
        return (*grid)[Index(x)][Index(y)];
    }
};
